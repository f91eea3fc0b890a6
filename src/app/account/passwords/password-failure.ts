import { failureBody, failureMessage } from '../../core/util/failures';

const UNKNOWN = 'Error.password.reset';

/** Why a new password was refused: a key of the text table, or the server's own words. */
export function passwordFailure(failure: unknown): string {
  const { errors, message } = bodyOf(failure);
  // the sign-in service doesn't tell the guest apart from the password
  const isWrongPassword = errors?.current_password || String(message ?? '').includes('email');
  return isWrongPassword ? 'Error.password.current_password_invalid' : (refusedPassword(errors) ?? UNKNOWN);
}

/** The same for a link from an e-mail, which may have run out. */
export function linkFailure(failure: unknown): string {
  return refusedPassword(bodyOf(failure).errors) ?? failureMessage(failure, UNKNOWN);
}

function refusedPassword(errors: any): string | null {
  if (String(errors?.user?.password ?? '').includes('cannot be same')) return 'Error.password.cannot_use_same_password';
  return Array.isArray(errors?.password) && errors.password.length ? errors.password.join('. ') : null;
}

function bodyOf(failure: unknown): { errors?: any; message?: unknown } {
  return failureBody(failure) ?? {};
}
