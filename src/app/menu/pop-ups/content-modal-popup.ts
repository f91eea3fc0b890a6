import { BaseModel, type Source } from '../../core/models/base-model';

/** A promotional pop-up of the content system. */
export class ContentModalPopup extends BaseModel {
  id?: number;
  isActive?: boolean;
  title?: string;
  header?: string;
  body?: string;
  imageUrl?: string;
  imageAlt?: string;
  backgroundImageUrl?: string;
  backgroundImageAlt?: string;
  /** An address of the app; a button without one leads to the phone app's store page. */
  primaryCta?: string;
  primaryCtaLabel?: string;
  secondaryCta?: string;
  secondaryCtaLabel?: string;
  footerDescription?: string;
  /** First moment in milliseconds since the epoch. */
  startCampaign?: number;
  /** First moment at which it is over. */
  endCampaign?: number;
  /** "authenticated", "non-authenticated", or "all", "any" or nothing for everybody. */
  userType?: string;
  metadata?: unknown;
  createdAt?: string;
  updatedAt?: string;

  constructor(source?: Source<ContentModalPopup>) {
    super();
    this.initialize(source);
  }
}
