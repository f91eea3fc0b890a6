/*
 * Holds one fee as a description and an amount, both optional.
 */
import { BaseModel, type Source } from './base-model';

export class Fee extends BaseModel {
  description?: string;
  amount?: number;

  constructor(source?: Source<Fee>) {
    super();
    this.initialize(source);
  }
}
