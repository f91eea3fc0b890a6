/*
 * Holds a loyalty challenge as given and offers getters for its id, name, description, type, image
 * and end. The getters read the fields at each call and change nothing.
 */
import { BaseModel, type Source } from './base-model';

/** A task of the loyalty programme, and how far the guest has come with it. */
export class LoyaltyChallenge extends BaseModel {
  id?: any;
  challenge_id?: any;
  name?: string;
  description?: string;
  challenge_type?: string;
  challenge_reach?: any;
  challenge_status?: any;
  progress?: any;
  tasks?: any;
  occurrence?: any;
  start_date?: string;
  end_date?: string;
  image_url?: string;
  icon?: string;
  icon_url?: string;
  icon_completed?: string;
  icon_completed_url?: string;
  gift_reason?: string;
  past_completions?: any;
  miscellaneous?: any;

  constructor(source?: Source<LoyaltyChallenge>) {
    super();
    this.initialize(source);
  }

  /**
   * Any falsy `id` falls through to `challenge_id`: 0 and 7 give 7.
   */
  getId(): any {
    return this.id || this.challenge_id;
  }

  /**
   * Reads `image_url` alone; the icon fields are no fallback.
   */
  getImageUri(): string | undefined {
    return this.image_url;
  }

  /**
   * The end date as the text it was given, not parsed.
   */
  getExpirationDate(): string | undefined {
    return this.end_date;
  }

  getName(): string | undefined {
    return this.name;
  }

  getDescription(): string | undefined {
    return this.description;
  }

  getType(): string | undefined {
    return this.challenge_type;
  }
}
