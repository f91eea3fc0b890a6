import { GuestError } from '../../../util/failures';

/** A payment has gone out, and nobody can tell what has become of it. The bag takes no second order: the guest may press again. */
export class OrderInDoubt extends GuestError {}
