/** Compares version texts part by part: "13" equals "13.0.0". An operator that it doesn't know gives false. */
export function compareVersions(a: string, operator: string, b: string): boolean {
  const [left, right] = [a, b].map((version) => version.split('.').map((part) => parseInt(part, 10) || 0));
  const length = Math.max(left.length, right.length);
  const positions = Array.from({ length }, (_, index) => (left[index] ?? 0) - (right[index] ?? 0));
  const difference = positions.find(Boolean) ?? 0;
  if (/^={1,3}$/.test(operator)) return difference === 0;
  if (/^!={1,2}$/.test(operator)) return difference !== 0;
  const comparisons: Record<string, boolean> = {
    '<': difference < 0,
    '<=': difference <= 0,
    '>': difference > 0,
    '>=': difference >= 0,
  };
  return comparisons[operator] ?? false;
}
