/*
 * Answers the common questions about a held reward from a redemption's own field names. The
 * tracking code serves as both id and barcode, while the reference is the id of the reward that
 * was redeemed.
 */
import type { Source } from '../base-model';
import { HeldReward } from './wallet-reward';

/** A reward that the guest has redeemed and not used yet; its tracking code is the barcode. */
export class PunchhRedemption extends HeldReward {
  redemption_tracking_code!: string;
  redeemable_id?: number;
  redeemable_name?: string;
  redeemable_description?: string;
  redemption_image_url?: string | null;
  expiring_at?: string;
  redeemed_value?: number;

  constructor(source?: Source<PunchhRedemption>) {
    super();
    this.initialize(source);
  }

  getId(): string {
    return this.redemption_tracking_code;
  }

  override getName(): string | undefined {
    return this.redeemable_name;
  }

  /**
   * The inherited `getDescriptionPretty` calls this method, so it needs no override of its own.
   */
  override getDescription(): string | undefined {
    return this.redeemable_description;
  }

  getImageUri(): string | null | undefined {
    return this.redemption_image_url;
  }

  getExpirationDate(): string | undefined {
    return this.expiring_at;
  }

  /**
   * Only null and undefined give null; an id of 0 would become "0".
   */
  override getReference(): string | null {
    return this.redeemable_id == null ? null : String(this.redeemable_id);
  }

  override getBarcode(): string | null {
    return this.redemption_tracking_code ?? null;
  }

  /**
   * A value of 0 is reported as null, like a missing one.
   */
  override getRedeemedValue(): number | null {
    return this.redeemed_value || null;
  }
}
