/*
 * Supplies the footer's template with its links, store badges and icon names. The component around
 * it passes itself in as `footer` and is imported as a type only, so the two modules don't load
 * each other in a circle. The addresses come from the environment, while the icon size is worked
 * out anew on each call.
 */
import { Component, Input } from '@angular/core';
import { RouterLink } from '@angular/router';
import { environment } from '../../core/settings/environment';
import { Ga4EventDirective } from '../directives/ga4-event-directive';
import { SvgIconComponent } from '../icon/svg-icon-component';
import { type SiteLink, SiteLinkDirective } from '../site-links/site-link-directive';
import { newTab } from '../site-links/site-links';
import type { CustomFooterComponent } from './custom-footer-component';

/**
 * Without `URLs` in the environment the addresses below are undefined, rather than the component
 * throwing while it is built.
 */
const { URLs: urls = {} } = environment;

/** The look of the site footer. */
@Component({
  selector: 'app-footer-view',
  imports: [Ga4EventDirective, RouterLink, SiteLinkDirective, SvgIconComponent],
  templateUrl: './footer-view-component.html',
  styleUrl: './footer-view-component.scss',
})
export class FooterViewComponent {
  @Input({ required: true }) footer!: CustomFooterComponent;

  protected readonly sitemap = `${environment.baseUrl}/sitemap.xml`;
  protected readonly cateringEntry = {
    event_name: 'catering_order_entry',
    params: { entry_location: 'Footer - Catering Menu' },
  };

  protected readonly brandPages = [
    { name: 'News & Stories', address: urls.newsAndStories },
    { name: 'Gift Cards', address: urls.giftCards },
    { name: 'Merch', address: urls.merch },
    { name: 'Nutrition & Allergies', address: urls.nutritionAndAllergens },
    { name: 'Need Help?', address: urls.needHelp },
    { name: 'Media Kit', address: urls.mediaKit },
    { name: 'Franchising', address: urls.franchising },
    { name: 'Fundraising', address: urls.fundraising },
    { name: 'Contact', address: urls.contactUs },
  ];

  protected readonly legalPages = [
    { name: 'Privacy Policy', address: urls.privacyPolicy },
    { name: 'Terms & Conditions', address: urls.termsAndCondition },
  ];

  /**
   * A badge whose address is missing from the environment is dropped by the filter at the end, so
   * the list can be empty.
   */
  protected readonly badges = [
    {
      picture: 'play-store',
      address: environment.androidAppLink,
      label: "Get the Tarvo's app on Google Play, opens in a new tab",
    },
    {
      picture: 'app-store',
      address: environment.iosAppLink,
      label: "Download the Tarvo's app on the App Store, opens in a new tab",
    },
  ].filter((badge) => badge.address);

  protected networkIcon(name: string): string {
    // From 1024 pixels on, 'Twitter' gives 'social-twitter-16', and below that
    // 'social-twitter-24'; other names get 24 at any width.
    const size = name === 'Twitter' && window.innerWidth >= 1024 ? 16 : 24;
    return `social-${name.toLowerCase()}-${size}`;
  }

  protected inNewTab({ name, address }: { name: string; address?: string }): SiteLink {
    // 'News & Stories' becomes 'News and Stories', and 'Need Help?' becomes 'Need Help'. Only the
    // first '&' and the first '?' in a name are replaced.
    return newTab(name.replace('&', 'and').replace('?', ''), address); // as it is read aloud
  }
}
