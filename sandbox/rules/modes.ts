/*
 * Tells which handoff modes exist and which of them a store offers, through one table from mode to
 * store flag.
 */
import type { Mode, Store } from '../records.ts';

const FLAGS: Record<Mode, keyof Store> = {
  pickup: 'canpickup',
  curbside: 'supportscurbside',
  drivethru: 'supportsdrivethru',
  dinein: 'supportsdinein',
  delivery: 'candeliver',
  dispatch: 'supportsdispatch',
};

/**
 * hasOwn keeps inherited names such as "toString" from passing as modes.
 */
export const isMode = (text: unknown): text is Mode => typeof text === 'string' && Object.hasOwn(FLAGS, text);
export const isDelivery = (mode: Mode): boolean => mode === 'delivery' || mode === 'dispatch';
export const offers = (store: Store, mode: Mode): boolean => store[FLAGS[mode]] === true;
