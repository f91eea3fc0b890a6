import { BaseModel, type Source } from '../base-model';

export class CognitoUser extends BaseModel {
  zipcode?: string;

  /** The service marks the brand's own attributes with "custom:" and writes their flags as texts. */
  constructor(source?: Source<CognitoUser>) {
    super();
    if (!source) return;
    const attributes = Object.entries(source).map(([name, value]) =>
      name.includes('custom:') ? [name.replace('custom:', ''), flag(value)] : [name, value],
    );
    this.initialize(Object.fromEntries(attributes));
  }
}

function flag(value: unknown): unknown {
  return value === 'true' ? true : value === 'false' ? false : value;
}
