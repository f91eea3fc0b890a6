/** What one payment container of the checkout page holds. */
export enum PaymentType {
  CreditCard = 'creditcard',
  GiftCard = 'giftcard',
  PayInStore = 'payinstore',
  /** A digital wallet, as far as the device has one. */
  External = 'external',
  Prepaid = 'prepaid',
}
