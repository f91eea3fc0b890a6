import { Injectable, NgZone, inject } from '@angular/core';
import { BehaviorSubject } from 'rxjs';
import { settingsStore } from '../../../core/settings/settings-store';
import { SessionIdentity } from '../../../core/state/session-identity';
import { deviceStorage } from '../../../core/util/browser-storage';
import { LoggerService } from '../../../core/util/logger-service';
import { textAt } from '../../../core/util/outside-data';
import { webAddress } from '../../../core/util/addresses/web-address';
import { isolatedCardForm, restyleCardForm } from './card-form-document';
import { ParPaymentApiService } from './par-payment-api-service';
import { type CardApproval, ParPaymentCardEvent } from './par-payment-card-event';
import { PaymentError } from './payment-error';
import { parIframeCache } from '../scan-constants';

const { IFRAME_HTML_KEY, IFRAME_TIMESTAMP_KEY, DURATION_SECONDS } = parIframeCache;
const POLL = 50;
const POLLS = 40;
/** What the form needs to settle, before it is shown and before its messages count. */
const SETTLING = 2000;

/** The payment service's form for a new card, in a frame. Card data never passes through the app. */
@Injectable({ providedIn: 'root' })
export class ParIframeService {
  private readonly parPaymentApiService = inject(ParPaymentApiService);
  private readonly sessionIdentity = inject(SessionIdentity);
  private readonly ngZone = inject(NgZone);
  private readonly loggerService = inject(LoggerService).for('ParIframeService');

  /** The card that the form has approved. */
  readonly paymentResponse$ = new BehaviorSubject<ParPaymentCardEvent | null>(null);
  /** Whether the form may be shown. */
  readonly iframeReady$ = new BehaviorSubject(false);

  private activeIframe?: HTMLIFrameElement;
  /** The form's document is cut off from us, see `isolatedCardForm`. */
  private isIsolated = false;
  private heardWindows: Window[] = [];
  private readyCheckInterval?: ReturnType<typeof setInterval>;
  private timers: ReturnType<typeof setTimeout>[] = [];

  /** Loads the form into the frame. Rejects with a `PaymentError`; a frame given up meanwhile stays empty. */
  async initializeIframe(frame?: HTMLIFrameElement): Promise<void> {
    this.cleanup();
    this.activeIframe = frame;
    try {
      if (!frame) throw PaymentError.fromIframeError('No iframe element or reference provided');
      const form = this.cachedForm() ?? (await this.fetchForm());
      if (this.activeIframe !== frame) return;
      this.timers.push(setTimeout(() => this.listen(frame), SETTLING));
      this.showForm(frame, form);
    } catch (failure) {
      throw asPaymentError(failure, 'Failed to initialize payment form');
    }
  }

  /** Fetches a fresh form for the next time. */
  async preloadIframe(): Promise<void> {
    this.clearCache();
    try {
      await this.fetchForm();
    } catch (failure) {
      throw asPaymentError(failure, 'Failed to preload payment form');
    }
  }

  cleanup(clearCache = false): void {
    clearInterval(this.readyCheckInterval);
    this.timers.splice(0).forEach(clearTimeout);
    for (const heard of this.heardWindows.splice(0)) heard.removeEventListener('message', this.messageListener);
    this.activeIframe = undefined;
    this.iframeReady$.next(false);
    this.paymentResponse$.next(null);
    if (clearCache) this.clearCache();
  }

  private async fetchForm(): Promise<string> {
    const session = this.sessionIdentity.current;
    const form = await this.parPaymentApiService.getNewCreditCardIFrame();
    if (session !== this.sessionIdentity.current) return form;
    deviceStorage.set(IFRAME_HTML_KEY, form);
    deviceStorage.set(IFRAME_TIMESTAMP_KEY, String(now()));
    return form;
  }

  /** The service made the form for one guest: it leaves the storage with them. */
  private cachedForm(): string | null {
    const form = deviceStorage.get(IFRAME_HTML_KEY);
    const since = Number(deviceStorage.get(IFRAME_TIMESTAMP_KEY));
    if (form && form !== 'null' && now() - since <= DURATION_SECONDS) return form;
    this.clearCache();
    return null;
  }

  private clearCache(): void {
    deviceStorage.remove(IFRAME_HTML_KEY);
    deviceStorage.remove(IFRAME_TIMESTAMP_KEY);
  }

  /** The form comes as the address of a hosted page, or as markup. */
  private showForm(frame: HTMLIFrameElement, form: string): void {
    const hosted = readJson(form);
    this.isIsolated = hosted === undefined;
    const address = this.isIsolated ? isolatedCardForm(form, trustedOrigins()) : webAddress(textAt(hosted, 'content'));
    if (!address) {
      this.clearCache(); // the next try must not find it again
      throw new Error('The card form has no web address');
    }
    frame.src = address;
    this.checkReadiness(frame);
  }

  /** A hosted page of another origin can't be restyled; it is shown as it is, once we have given up. */
  private checkReadiness(frame: HTMLIFrameElement): void {
    let polls = 0;
    this.readyCheckInterval = setInterval(() => {
      polls++;
      if (!this.restyle(frame) && polls < POLLS) return;
      clearInterval(this.readyCheckInterval);
      this.timers.push(setTimeout(() => this.iframeReady$.next(true), SETTLING));
    }, POLL);
  }

  private restyle(frame: HTMLIFrameElement): boolean {
    try {
      return !!frame.contentDocument && restyleCardForm(frame.contentDocument);
    } catch (failure) {
      this.loggerService.error('Failed to apply custom PAR payment iframe styles:', failure);
      return false;
    }
  }

  /** The processor's frame speaks to the form around it, or to our page. */
  private listen(frame: HTMLIFrameElement): void {
    this.heardWindows = frame.contentDocument ? [window, frame.contentWindow!] : [window];
    for (const heard of this.heardWindows) heard.addEventListener('message', this.messageListener);
  }

  private readonly messageListener = (event: MessageEvent): void => this.ngZone.run(() => this.hear(event));

  private hear({ data, origin, source }: MessageEvent): void {
    if (!this.isTrusted(origin, source)) {
      this.loggerService.warn('Rejected message event since untrusted origin:', origin);
      return;
    }
    if (typeof data !== 'string') return;
    const payload = /=(.*)/s.exec(data)?.[1] ?? '';
    if (data.startsWith('enablePlaceOrder')) this.checkForm(payload.includes('true'));
    else if (data.startsWith('response')) this.readResponse(payload);
    else if (data.startsWith('error')) this.reportError(payload || 'Payment processing failed');
  }

  /** An isolated form has no origin to tell; what it passes on was checked where it arrived. */
  private isTrusted(origin: string, source: MessageEventSource | null): boolean {
    const form = this.activeIframe?.contentWindow;
    if (!form || !source) return false;
    if (this.isIsolated && source === form) return origin === 'null';
    return trustedOrigins().includes(origin) && isWithin(source as Window, form);
  }

  private checkForm(isComplete: boolean): void {
    try {
      const frame = this.activeIframe!;
      if (this.isIsolated) frame.contentWindow!.postMessage(isComplete, '*'); // it has no origin to address
      const button = frame.contentDocument?.getElementById('buttonSubmit') as HTMLButtonElement | null | undefined;
      if (button) button.disabled = !isComplete;
    } catch (failure) {
      this.loggerService.error('PAR iframe form validation error:', failure);
    }
  }

  /** A refused card changes nothing: the guest can correct it and try again. */
  private readResponse(payload: string): void {
    const approval = readJson(payload);
    if (!approval) return this.reportError('Unreadable answer'); // its text may hold the card's token: not for the log
    if (textAt(approval, 'response_text') !== 'APPROVAL') return;
    this.clearCache(); // a form issues one card
    this.paymentResponse$.next(ParPaymentCardEvent.cardAdded(approval as CardApproval));
  }

  private reportError(detail: string): void {
    this.paymentResponse$.next(null);
    this.loggerService.error('The card form failed:', PaymentError.fromIframeError(detail));
  }
}

const now = () => Math.floor(Date.now() / 1000);
const trustedOrigins = () => settingsStore.trustedPaymentOrigins ?? [];

const asPaymentError = (failure: unknown, detail: string) =>
  failure instanceof PaymentError ? failure : PaymentError.fromIframeError(detail);

/** Undefined for what isn't JSON. */
function readJson(text: string): unknown {
  try {
    return JSON.parse(text);
  } catch {
    return undefined;
  }
}

function isWithin(inner: Window, outer: Window): boolean {
  for (let at = inner; ; at = at.parent) {
    if (at === outer) return true;
    if (at === at.parent) return false;
  }
}
