/*
 * Checks which code `ShownScanCode` gives out: the one of the latest request, for the same card
 * and reward, and within its life. Each test starts with a code for 'visa' and the fries already
 * on screen, and its own answers queue up behind that one.
 */
import type { UnifiedReward } from '../../core/models/loyalty/unified-reward';
import { failureOf } from '../../../testing/failure-of';
import { PaymentErrorSource } from '../scan-to-pay/cards/payment-error';
import type { ScanCodeService } from '../scan-to-pay/code/scan-code-service';
import { ShownScanCode } from './shown-scan-code';

const FRIES = { id: 55 } as UnifiedReward;
const getScanCode = vi.fn<ScanCodeService['getScanCode']>();
const onEnd = vi.fn();
let code: ShownScanCode;

beforeEach(async () => {
  getScanCode.mockReset().mockResolvedValueOnce('with fries');
  code = new ShownScanCode(
    { getScanCode, usableUntil: () => Date.now() + 60_000 } as unknown as ScanCodeService,
    onEnd,
  );
  await code.request('visa', FRIES);
});

// The last request fails, yet the code on screen stays, because a failure doesn't touch what is
// shown. At 60,000 ms `Date.now()` has reached `until`, and the timer reports the end.
it('shows a code only for its own choice, and not past its end', async () => {
  vi.useFakeTimers();
  getScanCode.mockResolvedValueOnce('again with fries').mockRejectedValue(new Error('no answer'));
  await code.request('visa', FRIES);
  await failureOf(code.request('visa', FRIES));
  const shown = [code.tokenFor('visa', FRIES), code.tokenFor('visa', null), code.tokenFor(null, FRIES)];
  expect(shown).toEqual(['again with fries', null, null]);
  await vi.advanceTimersByTimeAsync(60_000);
  expect(code.tokenFor('visa', FRIES)).toBeNull();
  expect(onEnd).toHaveBeenCalledOnce();
  vi.useRealTimers();
});

afterEach(() => code.forget());

it('shows the code of the latest choice, however late the others come', async () => {
  let answer!: (code: string) => void;
  let refuse!: (failure: Error) => void;
  getScanCode
    .mockReturnValueOnce(new Promise((resolve) => (answer = resolve)))
    .mockReturnValueOnce(new Promise((_, reject) => (refuse = reject)))
    .mockResolvedValueOnce('card alone');
  // Requests are numbered as they are called, so these two are already outdated when they settle.
  // The late code is dropped and the late failure swallowed; otherwise `Promise.all` would reject.
  const slow = [code.request(null, FRIES), code.request('visa', FRIES)];
  await code.request('visa', null);
  answer('fries alone');
  refuse(new Error('no answer'));
  await Promise.all(slow);
  expect(code.tokenFor('visa', null)).toBe('card alone');
});

it('gives up after 15 seconds', async () => {
  vi.useFakeTimers();
  getScanCode.mockReturnValue(new Promise(() => undefined));
  const failure = failureOf(code.request('visa', null));
  await vi.advanceTimersByTimeAsync(15_000);
  expect(await failure).toMatchObject({ source: PaymentErrorSource.TIMEOUT });
  vi.useRealTimers();
});
