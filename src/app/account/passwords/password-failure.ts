import { failureBody, failureMessage } from '../../core/util/failures';
import { valueAt } from '../../core/util/outside-data';

const UNKNOWN = 'Error.password.reset';

/** Why a new password was refused: a key of the text table, or the server's own words. */
export function passwordFailure(failure: unknown): string {
  const body = failureBody(failure);
  // the sign-in service doesn't tell the guest apart from the password
  const isWrongPassword =
    valueAt(body, 'errors', 'current_password') || String(valueAt(body, 'message') ?? '').includes('email');
  return isWrongPassword ? 'Error.password.current_password_invalid' : (refusedPassword(body) ?? UNKNOWN);
}

/** The same for a link from an e-mail, which may have run out. */
export function linkFailure(failure: unknown): string {
  return refusedPassword(failureBody(failure)) ?? failureMessage(failure, UNKNOWN);
}

function refusedPassword(body: unknown): string | null {
  const isSame = String(valueAt(body, 'errors', 'user', 'password') ?? '').includes('cannot be same');
  if (isSame) return 'Error.password.cannot_use_same_password';
  const complaints = valueAt(body, 'errors', 'password');
  return Array.isArray(complaints) && complaints.length ? complaints.join('. ') : null;
}
