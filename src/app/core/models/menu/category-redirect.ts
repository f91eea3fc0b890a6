import { BaseModel, type Source } from '../base-model';

/** The menu category to open once the guest has chosen a store. */
export class CategoryRedirect extends BaseModel {
  category_slug: string | null = null;

  constructor(source?: Source<CategoryRedirect>) {
    super();
    this.initialize(source);
  }
}
