// What the ordering service says of a placed order. These are its words, not texts for guests.

export const STATUS_SCHEDULED = 'Scheduled';
/** Of dine-in orders: the kitchen waits until the guest is there. */
export const STATUS_RECEIVED = 'Pending Manual Fire';
export const STATUS_PREPPING = 'In Progress';
export const STATUS_READY = 'Completed';
export const STATUS_CANCELED = 'Canceled';
/** Only of followed orders: the guest has set out. */
export const STATUS_ON_THE_WAY = 'On The Way';
