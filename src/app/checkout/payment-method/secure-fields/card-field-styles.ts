/** CSS for the card fields that the payment service hosts in frames of its own: no style of the page reaches them. */
export interface CardFieldStyles {
  cardNumber: string;
  cvv: string;
}

/** Height of the small phones on which the frames need a little more room beside the field. */
const SMALL_SCREEN = 568;

export function cardFieldStyles(screenHeight: number): CardFieldStyles {
  const width = screenHeight === SMALL_SCREEN ? '90%' : '91%';
  return { cardNumber: field('0.70rem', width), cvv: field('0.75rem', width) };
}

function field(paddingRight: string, width: string): string {
  return `background: transparent; border: 1px solid #D1D0CE; border-image: none; border-radius: 8px; padding-left: 0.75rem; padding-right: ${paddingRight}; width: ${width}; height: 42px; font-family: "D-Din", "Helvetica Neue", Arial, sans-serif; color: #2D2A26; font-size: 1rem; font-weight: 400; line-height: 1.375;`;
}
