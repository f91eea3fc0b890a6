import { Component, Input } from '@angular/core';
import { RouterLink } from '@angular/router';
import { SvgIconComponent } from '../../../ui/icon/svg-icon-component';
import type { CustomNavbarComponent } from './custom-navbar-component';

/** The links of the site: in a row in the header bar, with the class `stacked` one below the other in the drawer. */
@Component({
  selector: 'app-navbar-links',
  imports: [RouterLink, SvgIconComponent],
  templateUrl: './navbar-links-component.html',
  styleUrl: './navbar-links-component.scss',
})
export class NavbarLinksComponent {
  @Input({ required: true }) navbar!: CustomNavbarComponent;
}
