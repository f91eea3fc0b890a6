import { settingsStore } from '../../settings/settings-store';
import { failureKind, failureMessage, failureNumber, failureStatus } from '../../util/failures';
import { OperationGroup } from './operation-group';

const SESSION_ENDED = 101;

/** What `errors` of the state holds for a failure, beside the failure's own fields. */
interface ErrorRecord {
  error: { message: string; statusCode?: number | string; code: number };
  [field: string]: unknown;
}

export class ErrorOperations extends OperationGroup {
  getErrorMessage(failure: unknown): string {
    return failureMessage(failure);
  }

  getStatusCode(failure: unknown): number | string | undefined {
    const record = failure as { error?: { statusCode?: number }; code?: number | string } | null | undefined;
    return record?.error?.statusCode || failureStatus(failure) || record?.code || undefined;
  }

  getSpecificErrorCode(failure: unknown): string | null {
    const number = failureNumber(failure);
    return number ? `olo-${number}` : null;
  }

  extractErrorCode(code: string | null | undefined): number {
    return code ? Number(code.slice(code.lastIndexOf('-') + 1)) : 0;
  }

  handleActionError(failure: unknown): void {
    if (failure == null) {
      this.facade.dispatch('SET_ERRORS', null);
      return;
    }
    if (sessionHasEnded(failure)) {
      this.facade.clearAuthentication().catch(() => {
        // the guest is signed out here even when the server didn't hear of it
      });
    }
    this.facade.dispatch('SET_ERRORS', this.errorRecord(failure));
  }

  /** Signs out without making the caller wait, when the server has said no; no answer and server trouble end no session. */
  endRefusedSession(failure: unknown): void {
    if (failureKind(failure) !== 'refusal') return;
    this.facade.clearAuthentication().catch(() => {
      // the guest is signed out here; the bag's own failure is reported
    });
  }

  appendErrors(errors: unknown[]): void {
    const present: unknown = this.state.errors;
    const before = Array.isArray(present) ? present : present ? [present] : [];
    this.facade.dispatch('SET_ERRORS', [...before, ...errors]);
  }

  async asyncForEach<T>(list: T[], step: (item: T, index: number, list: T[]) => unknown): Promise<void> {
    for (const [index, item] of list.entries()) await step(item, index, list);
  }

  private errorRecord(failure: unknown): ErrorRecord {
    const statusCode = this.getStatusCode(failure);
    return {
      ...(typeof failure === 'object' ? failure : null),
      error: {
        message: this.getErrorMessage(failure),
        ...(statusCode === undefined ? null : { statusCode }),
        code: failureNumber(failure) ?? 0,
      },
    };
  }
}

/**
 * A refused bearer token (401) was already dealt with where it was sent: only there is known whether it still was the
 * token of the guest who is signed in now.
 */
function sessionHasEnded(failure: unknown): boolean {
  const refusedToken = settingsStore.supportsAPIv5 && failureStatus(failure) === 401;
  return failureNumber(failure) === SESSION_ENDED && !refusedToken;
}
