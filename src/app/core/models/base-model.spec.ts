/*
 * Checks that a model takes over undeclared fields and nulls. JSON.parse makes `__proto__` an own
 * key of the source, which an object literal would not, so the copy loop really meets it and
 * `mode` must stay "pickup".
 */
import { BaseModel, type Source } from './base-model';

class Bag extends BaseModel {
  mode = 'pickup';
  notes: string[] | null = [];

  constructor(source?: Source<Bag>) {
    super();
    this.initialize(source);
  }
}

it('copies undeclared fields and nulls, and leaves out what the source says', () => {
  const source = JSON.parse(
    '{"total": 12.5, "notes": null, "lines": [1], "ignore": ["lines"], "__proto__": {"mode": "x"}}',
  );
  const bag = new Bag(source);
  expect({ ...bag }).toEqual({ mode: 'pickup', notes: null, total: 12.5 });
  expect(bag).toBeInstanceOf(Bag);
  expect(new Bag(JSON.parse(JSON.stringify(bag)))).toEqual(bag);
});
