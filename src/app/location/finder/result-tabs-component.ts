/*
 * Draws a button for each of the finder's sub-tabs and keeps no state of its own: the current tab,
 * the labels and the handling of clicks and keys come from `finder`. Only the current tab can be
 * reached with the Tab key.
 */
import { Component, Input } from '@angular/core';
import type { CustomFinderPageBase } from './custom-finder-page-base';

/** The tabs over a finder's lists: stores nearby, recent ones and favourites. */
@Component({
  selector: 'app-result-tabs',
  template: `
    @for (tab of finder.subTabs; track tab.id) {
      @let current = tab.id === finder.currentSubTab;
      <button
        type="button"
        role="tab"
        [id]="tab.label + '-tab'"
        [class]="finder.tabClass"
        [class.active]="current"
        [tabIndex]="current ? 0 : -1"
        [attr.aria-selected]="current"
        [attr.aria-controls]="'tabPanel-' + tab.id + '-' + $index"
        [attr.aria-label]="finder.tabLabel(tab.id)"
        (click)="finder.onSubTabChange(tab.id)"
        (keydown)="finder.locationTabsAccessibilitySupport($event)"
      >
        {{ tab.label }}
      </button>
    }
  `,
  host: { class: 'tabs', role: 'tablist' },
})
export class ResultTabsComponent {
  /**
   * Panels need the ids built here from tab id and position: 'nearby' in first place gives
   * 'tabPanel-nearby-0'.
   */
  @Input({ required: true }) finder!: CustomFinderPageBase;
}
