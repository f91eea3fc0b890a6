/*
 * Pins each status to its place on the line; "Scheduled" has no case of its own and stays at the
 * start.
 */
import { trackerProgress } from './tracker-steps';

describe('the order tracker', () => {
  it.each([
    ['Pending Manual Fire', 0, 0],
    ['Scheduled', 0, 0],
    ['On The Way', 0, 0.5],
    ['In Progress', 1, 0],
    ['Completed', 2, 0],
  ])('shows "%s" as step %i and %d of the way on', (status, step, onTheWay) => {
    expect(trackerProgress(status)).toEqual({ step, onTheWay });
  });
});
