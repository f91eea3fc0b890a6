import { BaseModel, type Source } from '../base-model';
import { CardInfo } from './card-info';
import { withModels } from '../model-conversion';

/** The card proxy's record of a tokenised card. Unused by this brand, whose checkout reads only the tokens. */
export class PciTransactionResult extends BaseModel {
  result?: unknown;
  transactionId?: string;
  cardInfo?: CardInfo;

  constructor(source?: Source<PciTransactionResult>) {
    super();
    this.initialize(withModels(source, { cardInfo: CardInfo }));
  }
}
