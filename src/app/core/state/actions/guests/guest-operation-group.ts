import { inject } from '@angular/core';
import type { User } from '../../../models/guests/user';
import { failureBody } from '../../../util/failures';
import { SessionIdentity } from '../../session-identity';
import { OperationGroup } from '../operation-group';

/** Base of the groups that read and change what belongs to one guest. */
export abstract class GuestOperationGroup extends OperationGroup {
  protected readonly sessionIdentity = inject(SessionIdentity);

  /**
   * Sends a request for the guest and hands the answer to `keep`. When someone else is at the device by the time it
   * arrives, neither answer nor failure reaches the state.
   */
  protected async forGuest<T, R>(
    request: (guest: User | null) => Promise<T>,
    keep: (answer: T) => R | Promise<R>,
  ): Promise<R | undefined> {
    const session = this.sessionIdentity.current;
    let answer: T;
    try {
      answer = await request(this.state.authentication ?? null);
    } catch (failure) {
      throw this.sessionIdentity.current === session ? this.report(failure) : failureBody(failure);
    }
    return this.sessionIdentity.current === session ? keep(answer) : undefined;
  }
}
