import { BaseModel, type Source } from '../../../core/models/base-model';
import type { ParPaymentCard } from '../../../core/models/loyalty/par-payment-card';

export enum ParPaymentCardEventType {
  CardAdded = 'card_added',
  CardToUpdate = 'card_to_update',
  CardToRemove = 'card_to_remove',
}

/** The card form's approval of a new card. */
export interface CardApproval {
  one_time_token: string;
  card_holder_name: string;
}

/** What the guest decided in the dialog of saved cards. */
export class ParPaymentCardEvent extends BaseModel {
  type!: ParPaymentCardEventType;
  /** The card to add. */
  aurusResponse?: CardApproval;
  /** The card to prefer or to remove. */
  card?: ParPaymentCard;

  constructor(source?: Source<ParPaymentCardEvent>) {
    super();
    this.initialize(source);
  }

  static cardAdded(aurusResponse: CardApproval): ParPaymentCardEvent {
    return new ParPaymentCardEvent({ type: ParPaymentCardEventType.CardAdded, aurusResponse });
  }

  static cardToUpdate(card: ParPaymentCard): ParPaymentCardEvent {
    return new ParPaymentCardEvent({ type: ParPaymentCardEventType.CardToUpdate, card });
  }

  static cardToRemove(card: ParPaymentCard): ParPaymentCardEvent {
    return new ParPaymentCardEvent({ type: ParPaymentCardEventType.CardToRemove, card });
  }
}
