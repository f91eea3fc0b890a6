import { BaseModel, type Source } from '../base-model';

/** One chosen option of a line. Baskets name the option `optionid`, requests `choiceid`. */
export class BasketChoice extends BaseModel {
  choiceid?: number | string | null;
  optionid?: number | string | null;
  name?: string;
  quantity?: number;
  price?: number;

  constructor(source?: Source<BasketChoice>) {
    super();
    this.initialize(source);
    this.choiceid ??= this.optionid;
    this.name ??= undefined; // null would stand for a name
  }
}
