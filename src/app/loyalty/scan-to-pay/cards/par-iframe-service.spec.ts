/*
 * Drives the real iframe service with a mocked card API, a fake clock and a real iframe element.
 * Messages are dispatched by hand with a chosen origin and source, since no form is there to send
 * them. The tests cover the form's cache, the filter on messages, markup kept apart from the page,
 * and a load given up halfway.
 */
import { TestBed } from '@angular/core/testing';
import { settingsStore } from '../../../core/settings/settings-store';
import { provideAppStore } from '../../../core/state/store/provide-app-store';
import { failureOf } from '../../../../testing/failure-of';
import { ParIframeService } from './par-iframe-service';
import { ParPaymentApiService } from './par-payment-api-service';
import { PaymentErrorSource } from './payment-error';

const PROCESSOR = 'https://card-form.example';
const HOSTED = JSON.stringify({ content: `${PROCESSOR}/new` });
/**
 * The token holds an equals sign on purpose: the payload must be cut at the first one only.
 */
const APPROVAL = { response_text: 'APPROVAL', one_time_token: 'a=b', card_holder_name: 'Dana Rivers' };

const getNewCreditCardIFrame = vi.fn<() => Promise<string>>();
let service: ParIframeService;
let frame: HTMLIFrameElement;

/** A message as it arrives at our page. */
const say = (data: unknown, origin = PROCESSOR, source: Window | null = frame.contentWindow) =>
  window.dispatchEvent(new MessageEvent('message', { data, origin, source }));

beforeEach(() => {
  // The clock also sets `Date`, from which the service reckons the age of its cached form.
  vi.useFakeTimers({ now: new Date('2025-03-04T17:10:00Z') });
  localStorage.clear();
  settingsStore.trustedPaymentOrigins = [PROCESSOR];
  getNewCreditCardIFrame.mockReset().mockResolvedValue(HOSTED);
  TestBed.configureTestingModule({
    providers: [provideAppStore(), { provide: ParPaymentApiService, useValue: { getNewCreditCardIFrame } }],
  });
  service = TestBed.inject(ParIframeService);
  // An iframe has a `contentWindow` only while it is in the document.
  frame = document.body.appendChild(document.createElement('iframe'));
});

afterEach(() => {
  // Runs before the real timers return, because the service's pending timers belong to the fake
  // clock.
  service.cleanup();
  frame.remove();
  vi.useRealTimers();
});

it('shows the hosted form after a while, and fetches it anew only after ten minutes', async () => {
  await service.initializeIframe(frame);
  expect(frame.src).toBe(`${PROCESSOR}/new`);
  // Restyling never succeeds here, so 40 polls of 50 ms run out, and 2000 ms of settling follow:
  // ready at 4000 ms, between the two checks.
  vi.advanceTimersByTime(3900);
  expect(service.iframeReady$.value).toBe(false);
  vi.advanceTimersByTime(200);
  expect(service.iframeReady$.value).toBe(true);

  // Exactly 600 seconds after the fetch the form still counts; at 601 it doesn't. Using it in
  // between doesn't renew its time.
  vi.setSystemTime(new Date('2025-03-04T17:20:00Z'));
  await service.initializeIframe(frame);
  expect(getNewCreditCardIFrame).toHaveBeenCalledTimes(1);
  vi.setSystemTime(new Date('2025-03-04T17:20:01Z'));
  await service.initializeIframe(frame);
  expect(getNewCreditCardIFrame).toHaveBeenCalledTimes(2);
});

it('takes an approval from the card processor alone', async () => {
  await service.initializeIframe(frame);
  // The service listens only after this wait; an earlier message would go unheard.
  vi.advanceTimersByTime(2000);
  const approval = `response=${JSON.stringify(APPROVAL)}`;
  say(approval, 'https://elsewhere.example');
  // The origin is right, but the sender is our own window and not one inside the frame.
  say(approval, PROCESSOR, window);
  say('response={"response_text":"DECLINED"}');
  expect(service.paymentResponse$.value).toBeNull();
  say('response={"one_time_token":'); // an unreadable one takes back whatever came before it
  expect(service.paymentResponse$.value).toBeNull();

  say(approval);
  expect(service.paymentResponse$.value).toMatchObject({ type: 'card_added', aurusResponse: APPROVAL });
  await service.initializeIframe(frame);
  // The approval emptied the cache, so the same minute brings a second fetch.
  expect(getNewCreditCardIFrame).toHaveBeenCalledTimes(2);
});

it('never runs a form in the name of our page', async () => {
  const markup = '<form id="payment-form"><input id="buttonSubmit"></form><script>own()</script>';
  getNewCreditCardIFrame.mockResolvedValue(markup);
  await service.initializeIframe(frame);
  // The whole document is percent-encoded in the address.
  const form = decodeURIComponent(frame.src);
  expect(form).toMatch(/^data:text\/html/);
  expect(form).toContain('value="Add Card"');
  expect(form).toContain('own()');

  for (const content of ['javascript:alert(1)', undefined]) {
    // Without clearing the cache, the form of the previous round would be used again.
    service.cleanup(true);
    // An undefined `content` drops out of the JSON, which leaves `{}`.
    getNewCreditCardIFrame.mockResolvedValue(JSON.stringify({ content }));
    expect(await failureOf(service.initializeIframe(frame))).toMatchObject({ source: PaymentErrorSource.IFRAME });
    // The form is stored on arrival, before its address is checked, so the refusal has to remove
    // it.
    expect(localStorage.getItem('par_iframe_html')).toBeNull();
  }
});

it('leaves the frame alone when the guest has gone back meanwhile', async () => {
  const loading = service.initializeIframe(frame);
  // Comes while the fetch is still pending, as `loading` isn't awaited yet.
  service.cleanup();
  await loading;
  vi.advanceTimersByTime(10_000);
  expect(frame.src).toBe('');
  expect(service.iframeReady$.value).toBe(false);
});
