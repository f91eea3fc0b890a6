/*
 * Builds the switches and pop-ups that the content system would send. Both lists are fixed apart
 * from their dates, which are counted from the instant passed in, so a running campaign still runs
 * and an ended one is still over whenever the sandbox starts.
 */
import type { Fields } from '../records.ts';
import { DAY, iso } from '../rules/time.ts';

/** Switches of the content system, read by the app when it starts. */
export function adminOptions(now: number): Fields[] {
  // Without a third entry a switch is active. The campaign ended 33 days before now.
  const options: [name: string, value: string, isActive?: boolean][] = [
    ['HiddenLocationsExrefList', '1112,1305'],
    ['toggle_new_scan', 'false'],
    ['scan_header_copy', 'Scan, Pay & Earn'],
    ['scan_subheader_copy', 'One code does it all.', false],
    ['can_apple_pay', 'false'],
    ['start_campaign', iso(now - 40 * DAY)],
    ['end_campaign', iso(now - 33 * DAY)],
  ];
  // Ids follow the position in the list, so a switch inserted in the middle renumbers those after
  // it.
  return options.map(([name, value, isActive = true], index) => ({
    id: index + 1,
    name,
    value,
    isActive,
    createdAt: iso(now - 90 * DAY),
    updatedAt: iso(now - 41 * DAY),
  }));
}

export function popUps(now: number): Fields[] {
  // The defaults make a pop-up that is active and within its campaign; what is passed in more
  // overrides them. Campaign bounds are plain milliseconds, unlike the ISO text of the created and
  // updated dates.
  const popUp = (id: number, userType: string, title: string, picture: string, more: Fields): Fields => ({
    id,
    isActive: true,
    title,
    header: '',
    body: '',
    imageUrl: `/media/${picture}.webp`,
    imageAlt: '',
    backgroundImageUrl: null,
    backgroundImageAlt: null,
    cta: '/menu',
    ctaLabel: 'See the menu',
    secondaryCta: null,
    secondaryCtaLabel: null,
    footerDescription: '',
    startCampaign: now - 7 * DAY,
    endCampaign: now + 30 * DAY,
    userType,
    metadata: null,
    createdAt: iso(now - 8 * DAY),
    updatedAt: iso(now - 8 * DAY),
    ...more,
  });
  // The last two cover both ways of being out of use: 14 ended a day ago though still active, 15
  // is switched off within its dates.
  return [
    popUp(11, 'authenticated', 'Welcome back', 'double-burger', {
      header: 'Your usual is a tap away',
      body: 'Every order brings you closer to the next reward.',
      imageAlt: 'Double Burger',
    }),
    popUp(12, 'non-authenticated', 'Join and save', 'kids-burger-combo', {
      header: 'Points from your first bite',
      body: 'Create an account and collect points with every order.',
      imageAlt: 'Kids Burger Combo',
      cta: '/account/signup',
      ctaLabel: 'Sign up',
    }),
    popUp(13, 'all', 'New this month', 'bacon-cheddar-burger', {
      header: 'Bacon Cheddar Burger',
      body: 'Crisp bacon, sharp cheddar, and not for long.',
      imageAlt: 'Bacon Cheddar Burger',
      footerDescription: '<p><small>At participating restaurants, <strong>while supplies last</strong>.</small></p>',
    }),
    popUp(14, 'all', 'Cobbler weekend', 'peach-cobbler', { endCampaign: now - DAY }),
    popUp(15, 'all', 'Rings on the side', 'onion-rings', { isActive: false }),
  ];
}
