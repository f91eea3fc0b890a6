/*
 * Lets an offer of the points store be used as a PurchasableReward. The constructor builds the
 * nested details as models, from the offer down to its store media, and the getters then read
 * price, store and date from the offer and the texts and image from its details.
 */
import { BaseModel, type Source } from '../base-model';
import { withModels } from '../model-conversion';
import type { PurchasableReward } from '../loyalty/purchasable-reward';

/**
 * Declares no fields, so one has to be added here before typed code can read it.
 */
export class SessionMStoreMedia extends BaseModel {
  constructor(source?: Source<SessionMStoreMedia>) {
    super();
    this.initialize(source);
  }
}

export class SessionMOfferDetails extends BaseModel {
  title?: string;
  description?: string;
  terms?: string;
  media?: { uri?: string }[];
  reward_store_media?: SessionMStoreMedia;

  constructor(source?: Source<SessionMOfferDetails>) {
    super();
    this.initialize(withModels(source, { reward_store_media: SessionMStoreMedia }));
  }
}

/** An offer of the points store. */
export class SessionMStoreOffer extends BaseModel implements PurchasableReward {
  /**
   * Has no default: the source must bring it, as getPurchaseId hands it out as a plain string.
   */
  id!: string;
  reward_store_id?: string;
  start_date?: string;
  price?: number;
  offer_details?: SessionMOfferDetails;

  constructor(source?: Source<SessionMStoreOffer>) {
    super();
    this.initialize(withModels(source, { offer_details: SessionMOfferDetails }));
  }

  getImageUri(): string | undefined {
    // Takes the first entry of `media`; without details or with an empty list the result is
    // undefined.
    return this.offer_details?.media?.[0]?.uri;
  }

  getPurchaseId(): string {
    return this.id;
  }

  getStoreId(): string | undefined {
    return this.reward_store_id;
  }

  getStartDate(): string | undefined {
    return this.start_date;
  }

  getPrice(): number | undefined {
    return this.price;
  }

  getPriceName(): string {
    return String(this.price);
  }

  getName(): string | null {
    // Null stands for a missing title; an empty one is passed on as it is.
    return this.offer_details?.title ?? null;
  }

  getDescription(): string | null {
    return this.offer_details?.description ?? null;
  }

  getDescriptionPretty(): string | null {
    // The plain description again, with no formatting added.
    return this.getDescription();
  }

  getTerms(): string | null {
    return this.offer_details?.terms ?? null;
  }
}
