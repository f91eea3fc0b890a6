import { Order } from '../../core/models/order';
import { guestOrderStatus, trackerProgress } from './tracker-steps';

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

  it('believes what the page knows of a guest more than the order itself', () => {
    const known = {
      orderResponse: new Order({ status: 'Pending Manual Fire' }),
      userOnTheWay: false,
      userEnteredGeofence: false,
      hardPreppingOrder: false,
      hardCompleteOrder: false,
    };
    const stages = [{}, { userOnTheWay: true }, { hardPreppingOrder: true }, { hardCompleteOrder: true }];
    const statuses = stages.map((stage) => guestOrderStatus(Object.assign(known, stage)));
    expect(statuses).toEqual(['Pending Manual Fire', 'On The Way', 'In Progress', 'Completed']);
  });
});
