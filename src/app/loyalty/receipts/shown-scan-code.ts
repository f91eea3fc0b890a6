import type { UnifiedReward } from '../../core/models/unified-reward';
import { PaymentError } from '../scan-to-pay/payment-error';
import type { ScanCodeService } from '../scan-to-pay/scan-code-service';

const PATIENCE = 15_000;

/** The code on screen, and the card and reward that it spends. */
export class ShownScanCode {
  token: string | null = null;
  private choice = '';
  private requests = 0;

  constructor(private readonly scanCodeService: ScanCodeService) {}

  /**
   * Gets the code for this choice; of several requests the latest counts, also when an older one fails. Rejects with a
   * `PaymentError`, and then shows no code of another choice: it would spend what the guest has just taken back.
   */
  async request(card: string | null, reward: UnifiedReward | null): Promise<void> {
    const request = ++this.requests;
    const choice = `${card} ${reward?.id}`;
    try {
      const token = await inTime(this.scanCodeService.getScanCode(card, reward));
      if (request !== this.requests) return;
      this.token = token;
      this.choice = choice;
    } catch (failure) {
      if (request !== this.requests) return;
      if (choice !== this.choice) this.token = null;
      throw failure;
    }
  }
}

/** A code that comes later is kept by the service for the next time. */
async function inTime<T>(work: Promise<T>): Promise<T> {
  let timer!: ReturnType<typeof setTimeout>;
  const limit = new Promise<never>((_, reject) => {
    timer = setTimeout(() => reject(PaymentError.fromTimeout('Scan code generation')), PATIENCE);
  });
  return Promise.race([work, limit]).finally(() => clearTimeout(timer));
}
