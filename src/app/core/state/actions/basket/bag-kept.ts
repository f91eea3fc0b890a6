/** The guest was asked and keeps their bag. Nothing has changed, and there is nothing to tell them. */
export class BagKept extends Error {}
