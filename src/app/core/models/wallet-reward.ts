import { BaseModel } from './base-model';

/** A reward that the guest holds, whichever service gave it. */
export interface WalletReward {
  getImageUri(): string | null | undefined;
  getExpirationDate(): any;
  getName(): string | null | undefined;
  getDescription(): string | null | undefined;
  /** The description as markup, with its line breaks. Bind it with `[innerHTML]`, which cleans it. */
  getDescriptionPretty(): string | undefined;
  getTerms(): string | null | undefined;
  isRedeemable(): boolean;
  /** Whether it is on the basket; null for rewards that a basket doesn't know. */
  isApplied(): boolean | null;
  getId(): any;
  getMemebershipId(): any;
  getReference(): string | null;
  getBarcode(): string | null;
  getRedeemedValue(): any;
}

/** What a reward answers where its service has nothing to say. */
export abstract class HeldReward extends BaseModel implements WalletReward {
  name?: string;
  description?: string;

  abstract getId(): any;
  abstract getImageUri(): string | null | undefined;
  abstract getExpirationDate(): any;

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

  getMemebershipId(): any {
    return null;
  }

  getReference(): string | null {
    return null;
  }

  getBarcode(): string | null {
    return null;
  }

  getRedeemedValue(): any {
    return null;
  }
}

export function withLineBreaks(text: string | null | undefined): string | undefined {
  return text?.replace(/\r\n?|\n/g, '<br />');
}
