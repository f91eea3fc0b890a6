import type { CardFieldStyles } from './card-field-styles';
import type { PciProxyLook } from './pci-proxy-fields';

const underlined =
  'background: transparent; border: 0; border-bottom: 1px solid grey; border-radius: 0; padding-left: 0; padding-right: 0; ' +
  'width: 100%; height: 25px; font-family: Helvetica, Arial, sans-serif; font-size: 14px; font-weight: 400; ' +
  'line-height: 22px; color: #2B1024;';

export const BRAND_FRAME_STYLES: CardFieldStyles = { cardNumber: underlined, cvv: underlined };

export const BRAND_PROXY_LOOK: PciProxyLook = {
  padding: '0 8px',
  placeholderColor: 'rgb(89, 89, 89)',
  cardNumber: 'Card Number*',
  cvv: 'CVV*',
};
