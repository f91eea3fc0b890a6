import { Component, Input } from '@angular/core';
import { RouterLink } from '@angular/router';
import { SvgIconComponent } from '../../../ui/icon/svg-icon-component';
import { SiteLinkDirective } from '../../../ui/site-links/site-link-directive';
import type { CustomNavbarComponent } from './custom-navbar-component';

/** The links of the site: in a row in the header bar, with the class `stacked` one below the other in the drawer. */
@Component({
  selector: 'app-navbar-links',
  imports: [RouterLink, SiteLinkDirective, SvgIconComponent],
  templateUrl: './navbar-links-component.html',
  styleUrl: './navbar-links-component.scss',
  host: { '(click)': 'closeAfterLink($event)' },
})
export class NavbarLinksComponent {
  @Input({ required: true }) navbar!: CustomNavbarComponent;

  protected dropdownLabel(name: string, open: boolean): string {
    return open
      ? `${name}, expanded. Activate to collapse the dropdown`
      : `${name}, collapsed. Activate to expand the dropdown`;
  }

  protected closeAfterLink({ target }: Event): void {
    if ((target as Element).closest('a')) this.navbar.closeNavDropdowns();
  }
}
