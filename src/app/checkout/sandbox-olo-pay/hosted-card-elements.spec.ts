/*
 * Feeds HostedCardElements hand-made message events and checks which of them change the holder's
 * classes and which settle a request.
 */
import { HostedCardElements } from './hosted-card-elements';

const PROVIDER = 'https://cards.example';

it('hears only its own frames at the trusted origin, and answers when it is released', async () => {
  const holder = document.body.appendChild(document.createElement('div'));
  const elements = new HostedCardElements(PROVIDER, 'development');
  elements.mount({ number: holder, expiry: null, cvc: null });
  const frame = holder.querySelector('iframe')!;
  const group = new URL(frame.src).searchParams.get('group');
  // The defaults pass every check in `hear`: origin, source window and group. The calls that give
  // other values spoil just one of these at a time.
  const tell = (message: object, origin = PROVIDER, source: Window = frame.contentWindow!) =>
    window.dispatchEvent(new MessageEvent('message', { data: { group, ...message }, origin, source }));
  const state = { field: 'number', state: { focused: false, empty: false, invalid: false } };

  tell(state, 'https://elsewhere.example');
  tell(state, PROVIDER, window);
  expect(holder.className).toBe('');
  // This first accepted state also takes `number` off the waiting set; until then
  // `createPaymentMethod` answers at once without posting anything.
  tell(state);
  expect(holder.className).toBe('has-text');

  const ask = vi.spyOn(frame.contentWindow!, 'postMessage').mockReturnValue();
  const first = elements.createPaymentMethod();
  expect(ask).toHaveBeenCalledWith({ group, request: 1 }, PROVIDER);
  tell({ request: 1, paymentMethod: { id: 'forged' } }, 'https://elsewhere.example');
  tell({ request: 1, paymentMethod: { id: 'pm' } });
  expect(await first).toEqual({ id: 'pm' });

  // Nothing answers this request, so `release` has to settle it; otherwise the await would hang
  // until the 20-second timer.
  const second = elements.createPaymentMethod();
  elements.release();
  expect(await second).toMatchObject({ type: 'api_connection_error' });
  expect(holder.querySelector('iframe')).toBeNull();
});
