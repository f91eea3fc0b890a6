/*
 * Lets an offer in the guest's possession be used as a HeldReward, whose getters it answers from
 * its own fields. SessionMUserOffers holds the list and builds each entry as a SessionMUserOffer,
 * which in turn builds its media, so the getters are there throughout.
 */
import { BaseModel, type Source } from '../base-model';
import { withModels } from '../model-conversion';
import { HeldReward } from '../loyalty/wallet-reward';

export class SessionMOfferMedia extends BaseModel {
  uri?: string;

  constructor(source?: Source<SessionMOfferMedia>) {
    super();
    this.initialize(source);
  }
}

/** An offer that the guest holds. */
export class SessionMUserOffer extends HeldReward {
  id!: string;
  terms?: string;
  expiration_date?: string;
  is_redeemable?: boolean;
  barcode?: string;
  media?: SessionMOfferMedia[];

  constructor(source?: Source<SessionMUserOffer>) {
    super();
    this.initialize(withModels(source, { media: SessionMOfferMedia }));
  }

  getId(): string {
    return this.id;
  }

  getImageUri(): string | undefined {
    // The first image counts; no media or an empty list gives undefined.
    return this.media?.[0]?.uri;
  }

  getExpirationDate(): string | undefined {
    return this.expiration_date;
  }

  override getTerms(): string | undefined {
    return this.terms;
  }

  override isRedeemable(): boolean {
    // A missing flag counts as not redeemable.
    return !!this.is_redeemable;
  }

  override getBarcode(): string | null {
    // Turns undefined into null but lets an empty text through.
    return this.barcode ?? null;
  }
}

export class SessionMUserOffers extends BaseModel {
  user_offers?: SessionMUserOffer[];

  constructor(source?: Source<SessionMUserOffers>) {
    super();
    // Plain entries would lack methods such as isRedeemable, hence the conversion.
    this.initialize(withModels(source, { user_offers: SessionMUserOffer }));
  }
}
