import { AlertContent } from '../../../core/models/alert-content';
import { Product } from '../../../core/models/product';

/** What the style guide shows. */
export const SWATCHES = [
  {
    token: '--color-white',
    name: 'White',
    use: 'Card Backgrounds, Modal Background, Light Text, Light Icons, Navigation Backgound, Footer Background, Tertiary CTA',
  },
  { token: '--color-off-black', name: 'Off black', use: 'Headline Text, Dark Text, Dark Icons, Navigation Links' },
  {
    token: '--color-primary',
    name: 'Primary',
    use: 'Primary CTA, Secondary CTA Outlines, Text Links, Icons, Toggle Backgrounds, Clickable Elements',
  },
  { token: '--color-secondary', name: 'Secondary', use: 'Hover States for Brand Red' },
  { token: '--color-tertiary', name: 'Tertiary', use: 'Click State for Brand Red' },
  { token: '--color-error', name: 'Error', use: 'Background Color for Input error' },
];

export const NEAR_WHITE_AND_BLACK = [
  { token: '--color-off-white', name: 'Off White (gray 50)' },
  { token: '--color-off-black', name: 'Near Black' },
];

export const GRAYS = [50, 100, 200, 300, 400, 500, 600].map((step) => ({
  token: `--color-gray-${step}`,
  name: `Gray ${step}`,
}));

export const STAGES = ['apricot', 'butter', 'pickle', 'rose', 'ice', 'lilac'].map((name) => ({
  token: `--stage-${name}`,
  name: `Stage ${name}`,
}));

export const BUTTONS = [
  { name: 'Primary', style: 'btn--primary' },
  { name: 'Secondary', style: 'btn--secondary' },
  { name: 'Tertiary', style: 'btn--tertiary' },
  { name: 'Text Link', style: 'btn--text-link' },
];

/** The class holds the state still. */
export const BUTTON_STATES = [
  { label: 'Label', state: '' },
  { label: 'Hover', state: 'is-hover' },
  { label: 'Focus', state: 'focused' },
  { label: 'Pressed', state: 'is-pressed' },
];

export const TILE_STATES = ['Default', 'Unavailable', 'Suggested'];

export const PRODUCT = new Product({
  id: 1,
  name: 'Tarvo Stack',
  cost: 8.49,
  basecalories: '860',
  imagefilename: '/media/double-burger.webp',
});

export const ALERTS = {
  question: new AlertContent({
    title: 'You sure?',
    description: ['Are you sure you want to remove Tarvo Stack from your order?'],
    button: 'Yes, please remove it',
    hasCloseButton: true,
    closeButton: "No, I'll keep it",
  }),
  list: new AlertContent({
    title: 'Unavailable Items',
    subTitle: 'These stay behind',
    description: ['Peach Cobbler', 'Vanilla Shake', 'Fountain Soda'],
    button: 'Okay',
  }),
  favorite: new AlertContent({
    title: 'Save as Favorite',
    subTitle: 'Name Your Favorite Order',
    description: ['null'],
    button: 'Save',
    hasFormField: true,
  }),
  arrival: new AlertContent({
    name: 'are-you-here-1001',
    title: 'Are you Here?',
    description: ['We start cooking when you arrive.'],
    button: "Yes, I'm Here",
    hasCloseButton: true,
    closeButton: 'Nevermind',
  }),
};

export const ICONS = [
  ...['add-32', 'arrow-down-12', 'arrow-down-16', 'arrow-left-16', 'arrow-right-16'],
  ...['arrow-up-12', 'back-32', 'bag-empty-32', 'bag-full-32', 'birthday-16'],
  ...['card-16', 'carry-out-16', 'birthday-16', 'check-12', 'close-16'],
  ...['delivery-16', 'dine-in-16', 'drive-thru-16', 'giftcard-16', 'heart-filled-24'],
  ...['heart-outline-24', 'heart-outlined-32', 'lock-filled-32', 'lock-outlined-16', 'mail-16'],
  ...['map-16', 'map-pin-16', 'menu-32', 'minus-12', 'nav-scan'],
  ...['nav-home', 'nav-order', 'nav-profile', 'phone-16', 'plus-12'],
  ...['search-32', 'social-facebook-24', 'social-instagram-24', 'social-pinterest-24', 'social-twitter-24'],
  ...['social-youtube-24', 'sundae-32', 'thumb-down-48', 'thumb-up-48', 'time-16'],
  ...['tool-tip-24', 'user-guest-32', 'user-logged-in-32', 'your-location-24', 'search-32'],
  ...['birthday-16', 'giftcard-16', 'lock-filled-32', 'lock-outlined-16', 'mail-16'],
];
