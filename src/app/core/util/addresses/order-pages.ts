/** Whether the page at this address shows an order, and with it where its guest lives. */
export function showsOrder(address?: string | null): boolean {
  return /^\/order\/(confirmation|recent\/order-details)/.test(address ?? '');
}
