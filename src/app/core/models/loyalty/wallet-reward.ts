import { BaseModel } from '../base-model';

/** A number or a text, as the service has it. */
export type RewardId = string | number;

/** A reward that the guest holds, whichever service gave it. */
export interface WalletReward {
  getImageUri(): string | null | undefined;
  getExpirationDate(): string | null | undefined;
  getName(): string | null | undefined;
  getDescription(): string | null | undefined;
  /** The description as markup, with its line breaks. Bind it with `[innerHTML]`, which cleans it. */
  getDescriptionPretty(): string | undefined;
  getTerms(): string | null | undefined;
  isRedeemable(): boolean;
  /** Whether it is on the basket; null for rewards that a basket doesn't know. */
  isApplied(): boolean | null;
  getId(): RewardId;
  getMemebershipId(): string | number | null | undefined;
  getReference(): string | null;
  getBarcode(): string | null;
  getRedeemedValue(): number | null;
}

/** What a reward answers where its service has nothing to say. */
export abstract class HeldReward extends BaseModel implements WalletReward {
  name?: string;
  description?: string;

  abstract getId(): RewardId;
  abstract getImageUri(): string | null | undefined;
  abstract getExpirationDate(): string | null | undefined;

  getName(): string | undefined {
    return this.name;
  }

  getDescription(): string | undefined {
    return this.description;
  }

  getDescriptionPretty(): string | undefined {
    return withLineBreaks(this.getDescription());
  }

  getTerms(): string | null | undefined {
    return null;
  }

  isRedeemable(): boolean {
    return true;
  }

  isApplied(): boolean | null {
    return null;
  }

  getMemebershipId(): string | number | null | undefined {
    return null;
  }

  getReference(): string | null {
    return null;
  }

  getBarcode(): string | null {
    return null;
  }

  getRedeemedValue(): number | null {
    return null;
  }
}

export function withLineBreaks(text: string | null | undefined): string | undefined {
  return text?.replace(/\r\n?|\n/g, '<br />');
}
