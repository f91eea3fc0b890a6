/*
 * Checks, prices and moves the lines of a bag against a store's menu. lineFault judges a line
 * before it goes in, unsoldItem judges one for a mode and a wall time, lineRecord prices it, and
 * moveLines carries lines over to another store. They share allOptions, which flattens the nested
 * option groups so that a choice can be found by its id at whatever depth it sits. The lines
 * passed in stay unchanged; moveLines builds new ones.
 */
import type { Group, LineRecord, Mode, Option, Product } from '../records.ts';
import { refusal } from '../refusal.ts';
import type { MenuProduct } from '../seed/build-menu.ts';
import type { Line } from '../state.ts';
import type { World } from '../world.ts';
import { cents, sum } from './money.ts';
import { wallText, weekMinute, weekdayOf } from './time.ts';

type Choices = Line['choices'];

/** All options of a product, every nested one right behind its parent. */
export const allOptions = (groups: Group[]): Option[] =>
  groups.flatMap(({ options }) => options.flatMap((option) => [option, ...allOptions(option.modifiers ?? [])]));

/**
 * A guest cannot be asked for a choice in a group marked as hidden, so missingChoice passes over
 * such groups even when they are mandatory.
 */
const isHidden = (group: Group) => group.metadata.some(({ key, value }) => key === 'display' && value === 'hidden');

/** The first group that wants a choice and has none, at the top or below what was chosen. */
function missingChoice(groups: Group[], chosen: Set<number>): Group | undefined {
  for (const group of groups) {
    const picked = group.options.filter(({ id }) => chosen.has(id));
    if (!picked.length && (group.mandatory || group.minselects > 0) && !isHidden(group)) return group;
    // Goes down only through picked options: a mandatory group below an option that nobody chose
    // asks for nothing.
    for (const option of picked) {
      const missing = missingChoice(option.modifiers ?? [], chosen);
      if (missing) return missing;
    }
  }
  return undefined;
}

/** Why a line cannot go into a bag that already holds `others` of the same product, or null when it can. */
export function lineFault(
  product: MenuProduct | undefined,
  quantity: number,
  choices: Choices,
  others: number,
): string | null {
  if (!product) return refusal(911, { name: 'This item' }).message;
  const { name, availability, minimumquantity, maximumquantity, maximumbasketquantity } = product.record;
  if (availability.isdisabled) return `${name} is sold out.`;
  // Without limits a line may hold 1 or more. With a minimum of 2 and a maximum of 6, both ends
  // are accepted, while 1, 7 and 2.5 get the text "from 2 to 6".
  const least = minimumquantity ?? 1;
  const most = maximumquantity ?? Infinity;
  if (!Number.isInteger(quantity) || quantity < least || quantity > most) {
    return most < Infinity ? `${name} can be ordered from ${least} to ${most}.` : `${name} starts at ${least}.`;
  }
  // The limit counts the whole bag: with a maximum of 10 and 8 in other lines, 2 more pass and 3
  // are refused. A limit of null or 0 means no limit.
  if (maximumbasketquantity && quantity + others > maximumbasketquantity) {
    return `An order can hold ${maximumbasketquantity} of ${name} at most.`;
  }
  const options = new Map(allOptions(product.groups()).map((option) => [option.id, option]));
  for (const { optionid, quantity: count } of choices) {
    const option = options.get(optionid);
    // An option id from another product is not in the map, so it is refused like a count of 0 or a
    // fraction.
    if (!option || !Number.isInteger(count) || count < 1) return `One of your choices is not available for ${name}.`;
    if (option.availability.isdisabled) return `${option.name} is sold out.`;
  }
  // Comes last, when the chosen ids are known to belong to this product.
  const missing = missingChoice(product.groups(), new Set(choices.map(({ optionid }) => optionid)));
  return missing ? `Please make a selection for ${missing.description}.` : null;
}

export function lineRecord(world: World, line: Line, mode: Mode): LineRecord {
  // The product may be gone from the menu. The record then has an empty name, no choices and a
  // price of 0 instead of failing.
  const product = world.product(line.productId, mode);
  // If an option id occurs twice among the choices, the last quantity wins.
  const quantities = new Map(line.choices.map(({ optionid, quantity }) => [optionid, quantity]));
  // Walking the menu rather than the choices puts the record in menu order and leaves out choices
  // the menu does not have.
  const choices = allOptions(product?.groups() ?? [])
    .filter(({ id }) => quantities.has(id))
    .map(({ id, name, cost }) => ({ optionid: id, name, quantity: quantities.get(id)!, price: cost }));
  // Price of one piece with its options: 8.50 plus 2 times 0.75 makes 10.00, so a line of 3 costs
  // 30.00.
  const unitPrice = sum([product?.record.cost ?? 0, ...choices.map(({ price, quantity }) => price * quantity)]);
  return {
    id: line.id,
    productId: line.productId,
    name: product?.record.name ?? '',
    quantity: line.quantity,
    totalcost: cents(line.quantity * unitPrice),
    specialinstructions: line.specialinstructions,
    recipient: line.recipient,
    choices,
  };
}

/** The name of what a line holds and the store does not sell in a mode, or not at that time of its week. */
export function unsoldItem(world: World, line: Line, mode: Mode, wall: number): string | undefined {
  const product = world.product(line.productId, mode);
  if (!product) return 'This item';
  const { name, availability, unavailablehandoffmodes } = product.record;
  const isSold = !availability.isdisabled && !unavailablehandoffmodes.includes(mode);
  if (!isSold || !isServedAt(product.record, wall)) return name;
  const chosen = new Set(line.choices.map(({ optionid }) => optionid));
  // The product itself is sold by now, so what remains is a chosen option that is sold out;
  // undefined means that nothing stands in the way.
  return allOptions(product.groups()).find((option) => chosen.has(option.id) && option.availability.isdisabled)?.name;
}

export function isServedAt({ availability }: Product, wall: number): boolean {
  const { always, times } = availability;
  // Without a list of times, the flag alone decides.
  if (always || !times) return always;
  const minute = weekMinute(weekdayOf(wall), wallText(wall).slice(-5));
  return times.some(({ from, to }) => {
    const start = weekMinute(from.day, from.time);
    const end = weekMinute(to.day, to.time);
    // A range whose end comes before its start runs over the turn of the week. From 10000 to 120,
    // the minutes 10050 and 60 are inside and 5000 is not. The end itself is outside.
    return start <= end ? minute >= start && minute < end : minute >= start || minute < end;
  });
}

/** The lines as they can be ordered at a store, and the names of those that stay behind. */
export function moveLines(world: World, lines: Line[], store: number, mode: Mode): { lines: Line[]; left: string[] } {
  const moved: Line[] = [];
  const left: string[] = [];
  for (const line of lines) {
    // The line's product must still exist in this mode at its present store, since its name and
    // options are read below.
    const product = world.product(line.productId, mode)!;
    // Product ids are the store id times 1000 plus the product number: number 12 at store 7 is
    // 7012.
    const target = world.product(store * 1000 + product.number, mode);
    if (!target || target.record.availability.isdisabled) {
      left.push(product.record.name);
      continue;
    }
    const chainIds = new Map(allOptions(product.groups()).map(({ id, chainoptionid }) => [id, chainoptionid]));
    // Option ids differ between stores but share a chain id, so a choice goes from old id to chain
    // id to new id. A choice without a counterpart is dropped, and its line still moves.
    const targetIds = new Map(allOptions(target.groups()).map(({ id, chainoptionid }) => [chainoptionid, id]));
    const choices = line.choices.flatMap(({ optionid, quantity }) => {
      const id = targetIds.get(chainIds.get(optionid)!);
      return id ? [{ optionid: id, quantity }] : [];
    });
    moved.push({ ...line, id: world.nextId(), productId: target.record.id, choices });
  }
  return { lines: moved, left };
}
