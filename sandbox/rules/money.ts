/** Rounds to whole cents, halves up. The inner rounding removes what binary fractions add: 1.005 * 100 is 100.49999. */
export const cents = (amount: number): number => Math.round(Number((amount * 100).toFixed(6))) / 100;

export const sum = (amounts: number[]): number => cents(amounts.reduce((total, amount) => total + amount, 0));

export const sameAmount = (one: number, other: number): boolean => Math.abs(one - other) < 0.005;
