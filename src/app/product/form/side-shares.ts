// How the portions of a dinner's sides are shared out among the sides that the guest picks.

/** A whole side where the menu counts in halves. */
export const HALF_SIDES_STEP = 2;

/**
 * Shares the portions as evenly as they can be cut, the largest first; the sides picked last are dropped when there are more
 * sides than portions. `most` is the most of one side.
 */
export function evenShares(sides: number, portions: number, most: number): number[] {
  let left = portions;
  const shares = Array.from({ length: sides }, (_, index) => {
    const share = Math.round(left / (sides - index));
    left -= share;
    return share;
  });
  return shares.sort((a, b) => b - a).map((share) => (most ? Math.min(share, most) : share));
}

/**
 * The new quantities after the guest has picked a side, or changed how much of it they want: `changed` is its position, -1
 * when a side was given up. Another side gives up, or takes, the difference.
 */
export function halfShares(sides: number[], portions: number, changed: number, resized: boolean): number[] {
  const shares = [...sides];
  const donor = donorOf(sides, changed, resized);
  if (changed >= 0) {
    const half = donor >= 0 && sides[donor] % 2 === 0 ? sides[donor] / 2 : 1;
    shares[changed] = resized ? Math.min(sides[changed], portions) : donor >= 0 ? half : portions;
  }
  if (donor >= 0) {
    const others = shares.reduce((sum, share, index) => (index === donor ? sum : sum + share), 0);
    shares[donor] = Math.max(0, portions - others);
  }
  return shares;
}

function donorOf(sides: number[], changed: number, resized: boolean): number {
  if (sides.length === 1) return 0;
  const find = (least: number): number => sides.findIndex((share, index) => index !== changed && share >= least);
  if (resized || changed < 0) return find(1);
  const whole = find(HALF_SIDES_STEP);
  const larger = find(HALF_SIDES_STEP + 1);
  return sides[whole] === HALF_SIDES_STEP && larger > whole ? larger : whole;
}
