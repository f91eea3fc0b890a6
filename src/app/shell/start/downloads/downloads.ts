import { loadCipher } from '../../../core/util/session-cipher';

/**
 * The app's script beyond the first download, cut by the steps of a guest. The build makes one or two files of each row
 * (scripts/lib/script-files.mjs), from whatever its file imports and no row above it has. A page or dialog that no row names
 * works all the same, from small files of its own.
 */
export const downloads = {
  storeMenu: () => import('./store-menu'),
  frame: () => import('./frame'),
  guest: () => import('./guest').then(loadCipher),
  product: () => import('./product'),
  animation: () => import('lottie-web/build/player/lottie_light'), // shows while the first product is added
  bag: () => import('./bag'),
  checkout: () => import('./checkout'),
  finder: () => import('./finder'),
  orders: () => import('./orders'),
  account: () => import('./account'),
  rewards: () => import('./rewards'),
};

export type Download = keyof typeof downloads;

interface Step {
  at: RegExp;
  /** What the page itself waits for. */
  needs?: Download;
  /** What its guests will most likely want, the soonest first. */
  next: Download[];
}

/** The first row that takes an address wins. */
const steps: Step[] = [
  { at: /^\/location\/[^/]+\/(menu|modal)\/[^/]+\/./, needs: 'product', next: ['guest', 'animation', 'bag'] },
  { at: /^\/location\/[^/]+\/menu/, needs: 'storeMenu', next: ['product', 'guest', 'animation'] },
  { at: /^\/menu\/[^/]+\/./, needs: 'product', next: ['finder', 'guest'] },
  { at: /^\/(menu|$)/, next: ['product'] },
  { at: /^\/order\/my-bag/, needs: 'bag', next: ['guest', 'checkout'] },
  { at: /^\/order\/checkout/, needs: 'checkout', next: ['guest', 'orders'] },
  { at: /^\/(location|order\/(finder|search))/, needs: 'finder', next: ['guest', 'storeMenu'] },
];

export function stepAt(address: string): Omit<Step, 'at'> {
  const [path] = address.split(/[?#]/);
  return steps.find(({ at }) => at.test(path)) ?? { next: ['guest'] };
}

/** Never fails: who needs the script asks for it again, and tells the guest. */
export const fetchAhead = (download: Download): Promise<unknown> => downloads[download]().catch(() => undefined);
