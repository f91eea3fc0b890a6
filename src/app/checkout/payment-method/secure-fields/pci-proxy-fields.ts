/** How the secure fields judge what was typed; the fields are named like the controls of the card's form. */
export interface PciValidation {
  hasErrors?: boolean;
  fields?: Record<string, { valid?: boolean }>;
}

interface SecureField {
  placeholderElementId: string;
  inputType: string;
}

/** Card fields that swap number and code for aliases. */
export interface PciProxyFields {
  initTokenize(merchantId: string | undefined, fields: { cardNumber: SecureField; cvv: SecureField }): void;
  on(event: 'ready' | 'validate' | 'success', listener: (answer: unknown) => void): void;
  setStyle(element: string, style: string): void;
  setPlaceholder(field: 'cardNumber' | 'cvv', text: string): void;
  submit(): void;
}

/** What the script at the setting `pciProxyJs` leaves on the page; nothing when it didn't load. */
export function pciProxyScript(): PciProxyFields | undefined {
  return (window as { Inline?: PciProxyFields }).Inline;
}

export interface PciProxyLook {
  padding: string;
  placeholderColor: string;
  cardNumber: string;
  cvv: string;
}

export function applyLook(fields: PciProxyFields, { padding, placeholderColor, cardNumber, cvv }: PciProxyLook): void {
  for (const field of ['cardNumber', 'cvv']) {
    fields.setStyle(field, `font-family: sans-serif; font-size: 1rem; padding: ${padding}`);
    fields.setStyle(`${field}::placeholder`, `color: ${placeholderColor}`);
  }
  fields.setPlaceholder('cardNumber', cardNumber);
  fields.setPlaceholder('cvv', cvv);
}

export const PLAIN_LOOK: PciProxyLook = {
  padding: '0',
  placeholderColor: 'rgb(56, 47, 45)',
  cardNumber: 'Credit Card Number*',
  cvv: 'CVV*',
};
