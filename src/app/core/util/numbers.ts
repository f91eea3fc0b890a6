/** Rounds to a count of digits, halves up, on the value as the computer holds it: 1.005 to 2 digits gives 1. */
export function toFixedNumber(value: number, digits: number, base = 10): number {
  const factor = base ** digits;
  return Math.round(value * factor) / factor;
}

/** Rounds an amount of money to cents. */
export function toUSD(value: number): number {
  return Number(toFixedNumber(value, 2).toFixed(2));
}
