import { USUAL_LIFE_MS } from '../../core/models/loyalty/single-scan-token';
import type { UnifiedReward } from '../../core/models/loyalty/unified-reward';
import { inTime } from '../../core/util/in-time';
import { PaymentError } from '../scan-to-pay/cards/payment-error';
import type { ScanCodeService } from '../scan-to-pay/code/scan-code-service';

/** In milliseconds; so long the guest at the till waits for any answer. */
export const PATIENCE = 15_000;
/** For a code after another answer took that long. */
const LEAST = 3000;

/** The code on screen, and the card and reward that it spends. */
export class ShownScanCode {
  private shown?: { code: string | null; choice: string; until: number };
  private requests = 0;
  private timer?: ReturnType<typeof setTimeout>;

  /** `onEnd` hears that the code on screen has ended. */
  constructor(
    private readonly scanCodeService: ScanCodeService,
    private readonly onEnd: () => void,
  ) {}

  /** Never the code of another choice, which would spend what the guest has taken back, and never one past its end. */
  tokenFor(card: string | null, reward: UnifiedReward | null): string | null {
    const { shown } = this;
    return shown?.choice === choiceOf(card, reward) && Date.now() < shown.until ? shown.code : null;
  }

  /**
   * Gets the code for this choice; of several requests the latest counts, also when an older one fails. The guest has waited
   * `since` then. Rejects with a `PaymentError`.
   */
  async request(card: string | null, reward: UnifiedReward | null, since = Date.now()): Promise<void> {
    const request = ++this.requests;
    try {
      // A code that comes later is kept by the service for the next time.
      const tooLate = PaymentError.fromTimeout('Scan code generation');
      const patience = Math.max(since + PATIENCE - Date.now(), LEAST);
      const code = await inTime(this.scanCodeService.getScanCode(card, reward), patience, tooLate);
      if (request === this.requests) this.show(code, choiceOf(card, reward));
    } catch (failure) {
      if (request === this.requests) throw failure;
    }
  }

  /** Also what is on its way. */
  forget(): void {
    this.requests++;
    this.shown = undefined;
    clearTimeout(this.timer);
  }

  private show(code: string | null, choice: string): void {
    const left = (this.scanCodeService.usableUntil(code) ?? 0) - Date.now();
    const life = left > 0 ? left : USUAL_LIFE_MS; // its end can't be read, or the device's clock is ahead
    this.shown = { code, choice, until: Date.now() + life };
    clearTimeout(this.timer);
    this.timer = setTimeout(() => {
      this.shown = undefined;
      this.onEnd();
    }, life);
  }
}

const choiceOf = (card: string | null, reward: UnifiedReward | null) => `${card} ${reward?.type} ${reward?.id}`;
