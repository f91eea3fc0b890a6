import { Injectable, inject } from '@angular/core';
import { Router } from '@angular/router';
import { firstValueFrom, timer } from 'rxjs';
import { AppStateActions } from '../../../core/state/actions/app-state-actions';
import { AppStateSelectors } from '../../../core/state/app-state-selectors';
import { SessionStateActions } from '../../../core/state/session-state-actions';
import { deviceStorage, tabStorage } from '../../../core/util/browser-storage';
import { LoggerService } from '../../../core/util/logger-service';
import { HimService } from './him-service';

/** Milliseconds for which a guest may read the confirmation of their order. */
const CONFIRMATION_TIME = 30_000;
const SERVER_PATIENCE = 5000;
/** Nobody awaits the request that ends a session on the server; it gets this long to leave. */
const SIGN_OUT_TIME = 1000;

/** Gives the kiosk to the next guest, with nothing of the last one: no session, no bag, nothing typed. */
@Injectable({ providedIn: 'root' })
export class KioskResetService {
  private readonly appStateActions = inject(AppStateActions);
  private readonly appStateSelectors = inject(AppStateSelectors);
  private readonly sessionStateActions = inject(SessionStateActions);
  private readonly himService = inject(HimService);
  private readonly router = inject(Router);
  private readonly loggerService = inject(LoggerService).for('KioskResetService');

  private countdown?: ReturnType<typeof setTimeout>;
  private running?: Promise<void>;

  /** From the confirmation of an order until the reset is over. */
  get isDue(): boolean {
    return this.countdown !== undefined;
  }

  /** No touch puts this reset off: it may be the next guest's. */
  orderFinished(): void {
    this.countdown ??= setTimeout(() => void this.reset(), CONFIRMATION_TIME);
  }

  /** Never rejects. The screen takes no touch meanwhile, since the new load would undo it. */
  reset(): Promise<void> {
    return (this.running ??= this.startAnew().finally(() => (this.running = undefined)));
  }

  private async startAnew(): Promise<void> {
    document.body.inert = true;
    const wasSignedIn = !!this.appStateSelectors.snapshot.authentication;
    this.appStateActions.clearBasket();
    await this.appStateActions
      .clearAuthentication()
      .catch((failure: unknown) => this.loggerService.error('the sign-out was not complete', failure));
    this.sessionStateActions.clearGuestData(); // also the last order of a guest without account
    // A new load would cut off what is under way.
    await Promise.all([this.himService.whenIdle(), wasSignedIn && firstValueFrom(timer(SIGN_OUT_TIME))]);
    const canLoad = await isServerThere();
    clearTimeout(this.countdown);
    this.countdown = undefined;
    document.body.inert = false;
    const traceId = deviceStorage.get('qv_trace_id'); // names the kiosk to the platform's support, not the guest
    deviceStorage.clear(); // what it holds for a guest's return, such as messages that they have dismissed
    tabStorage.clear();
    if (traceId) deviceStorage.set('qv_trace_id', traceId);
    // Pages that were left still hold what was typed into them. But without its server, a kiosk that loads anew is
    // stuck on the browser's error page.
    if (canLoad) location.replace('/');
    else void this.router.navigateByUrl('/');
  }
}

function isServerThere(): Promise<boolean> {
  return fetch('/', { method: 'HEAD', cache: 'no-store', signal: AbortSignal.timeout(SERVER_PATIENCE) }).then(
    ({ ok }) => ok,
    () => false,
  );
}
