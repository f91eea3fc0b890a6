/**
 * What one payment container of the checkout page holds. These tell the kinds apart: `givesWay` (which go together),
 * `PaymentMethodBase` (forms, what is sent), `paymentPlaces` and `mayPayInStore` (what is offered), and the checkout page
 * (`paymentContainersAreValid`, the sheets of wallets, the sections of its template).
 */
export enum PaymentType {
  CreditCard = 'creditcard',
  GiftCard = 'giftcard',
  PayInStore = 'payinstore',
  /** A digital wallet, as far as the device has one. */
  External = 'external',
  Prepaid = 'prepaid',
}
