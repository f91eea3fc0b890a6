import type { CardFieldStyles } from './card-field-styles';
import type { PciProxyLook } from './pci-proxy-fields';

// The screen draws the box around each field. Below 16 px an iPhone zooms in on a field that is tapped.
const field =
  'background: transparent; border: 0; border-radius: 0; padding-left: 0; padding-right: 0; width: 100%; height: 30px; ' +
  'font-family: Helvetica, Arial, sans-serif; font-size: 16px; font-weight: 400; line-height: 22px; color: #2B1024;';

export const BRAND_FRAME_STYLES: CardFieldStyles = { cardNumber: field, cvv: field };

export const BRAND_PROXY_LOOK: PciProxyLook = {
  padding: '0 8px',
  placeholderColor: 'rgb(89, 89, 89)',
  cardNumber: 'Card Number*',
  cvv: 'CVV*',
};
