/** Rows from top to bottom. A name in braces is a key that does something; any other key types its own text. */
export const keyboardLayouts = {
  default: [
    '` 1 2 3 4 5 6 7 8 9 0 - = {bksp}',
    '{tab} q w e r t y u i o p [ ] \\',
    "{lock} a s d f g h j k l ; ' {enter}",
    '{shift} z x c v b n m , . / {shift}',
    '.com @ {space}',
  ],
  shift: [
    '~ ! @ # $ % ^ & * ( ) _ + {bksp}',
    '{tab} Q W E R T Y U I O P { } |',
    '{lock} A S D F G H J K L : " {enter}',
    '{shift} Z X C V B N M < > ? {shift}',
    '.com @ {space}',
  ],
  numeric: ['1 2 3', '4 5 6', '7 8 9', '{shift} 0 _', '{bksp}'],
  numericShift: ['! / #', '$ % ^', '& *', '{shift} +', '{bksp}'],
  decimal: ['1 2 3', '4 5 6', '7 8 9', '. 0 {bksp}'],
};

export type KeyboardLayout = keyof typeof keyboardLayouts;

/** Where the shift key leads. */
export const shifted: Record<KeyboardLayout, KeyboardLayout> = {
  default: 'shift',
  shift: 'default',
  numeric: 'numericShift',
  numericShift: 'numeric',
  decimal: 'decimal',
};

/** The layout with which a field opens. Names begin with a capital. */
export function layoutFor({
  type,
  inputMode,
  value,
}: {
  type: string;
  inputMode: string;
  value: string;
}): KeyboardLayout {
  const kinds = [type, inputMode];
  if (inputMode === 'decimal') return 'decimal';
  if (kinds.some((kind) => /^(tel|number|numeric)$/.test(kind))) return 'numeric';
  return value || kinds.includes('email') ? 'default' : 'shift';
}
