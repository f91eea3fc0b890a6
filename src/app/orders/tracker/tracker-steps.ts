/** How far an order has come. */
export interface TrackerProgress {
  /** 0 received, 1 prepping, 2 ready. */
  step: number;
  /** How much of the way to the next step is behind it. */
  onTheWay: number;
}

export function trackerProgress(status: string | null | undefined): TrackerProgress {
  switch (status) {
    case 'On The Way':
      return { step: 0, onTheWay: 0.5 };
    case 'In Progress':
      return { step: 1, onTheWay: 0 };
    case 'Completed':
      return { step: 2, onTheWay: 0 };
    default:
      return { step: 0, onTheWay: 0 };
  }
}
