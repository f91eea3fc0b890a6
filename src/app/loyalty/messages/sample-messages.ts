/*
 * Builds four made-up messages for the What's Hot page, which loads them on demand outside
 * production. Small helpers give links and pictures the shape that the service's messages have,
 * and sample adds the fields that the four share.
 */
import type { AppMessage } from '../../core/models/loyalty/app-message';

/**
 * The type decides how orderNowCta follows a link. Samples 1 and 3 carry both kinds, so there the
 * outside one wins, except on a kiosk.
 */
const inside = (link: string) => ({ type: 'internal_web_link', link, label: 'Order Now', cta_type: 'primary' });
const outside = (link: string) => ({ type: 'external_web_link', link, label: 'Order Now', cta_type: 'primary' });
const picture = (name: string, alt_text: string) => ({
  type: 'image',
  url: `/assets/images/${name}.png`,
  alt_text,
  initial_frame: null,
});
/**
 * A full address, though it is used as an inside link: the page cuts off the site and routes to
 * "/location/linden-grove/menu/burgers/classic-burger".
 */
const PRODUCT = 'https://order-dev.example.com/location/linden-grove/menu/burgers/classic-burger';

/**
 * The spread comes last, so a sample can replace a shared field.
 */
const sample = (message_id: number, title: string, more: Partial<AppMessage>) => ({
  message_id,
  title,
  body: 'Two or three lines about what is new, as a guest reads them on the card.',
  message_type: 'user_specific',
  dismissable: true,
  ...more,
});

/** Fills the page while it is being worked on. Guests never see these. */
export const SAMPLE_MESSAGES: AppMessage[] = [
  sample(1, 'Sample with a picture', {
    hero_content: picture('TARV_burger_confirmation', 'A burger'),
    disclaimer: 'Small print of the first sample.',
    cta: [outside('https://example.com/'), inside('/menu')],
  }),
  sample(2, 'Sample that opens a product', {
    hero_content: picture('TARV_sundae-earn-tab', 'A sundae'),
    cta: [inside(PRODUCT)],
  }),
  sample(3, 'Sample without a picture', {
    disclaimer: 'Small print of the third sample.',
    cta: [outside('https://example.com/'), inside('/menu')],
  }),
  sample(4, 'Another sample that opens a product', {
    hero_content: picture('TARV_burger_confirmation', 'A burger'),
    cta: [inside(PRODUCT)],
  }),
];
