/*
 * Holds one loyalty task as data and answers for it through getters. Only the id is picked from
 * two fields; the other getters return one stored field unchanged, so a value absent from the
 * source comes out as undefined.
 */
import { BaseModel, type Source } from '../base-model';

/** A task of the loyalty programme, and how far the guest has come with it. */
export class LoyaltyChallenge extends BaseModel {
  id?: string | number;
  challenge_id?: string | number;
  name?: string;
  description?: string;
  challenge_type?: string;
  challenge_reach?: unknown;
  challenge_status?: unknown;
  progress?: unknown;
  tasks?: unknown;
  occurrence?: unknown;
  start_date?: string;
  end_date?: string;
  image_url?: string;
  icon?: string;
  icon_url?: string;
  icon_completed?: string;
  icon_completed_url?: string;
  gift_reason?: string;
  past_completions?: unknown;
  miscellaneous?: unknown;

  constructor(source?: Source<LoyaltyChallenge>) {
    super();
    this.initialize(source);
  }

  /**
   * An id that is missing, 0 or empty gives way to `challenge_id`: with id 0 and challenge_id 7
   * the answer is 7.
   */
  getId(): string | number | undefined {
    return this.id || this.challenge_id;
  }

  getImageUri(): string | undefined {
    return this.image_url;
  }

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
