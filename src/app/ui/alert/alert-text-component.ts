/*
 * Draws the description of the alert in `content`, choosing paragraph or list by the number of
 * texts that are left once blank ones are dropped. With `formatted` set, a text goes through the
 * `cmsData` directive; without it, interpolation shows tags as plain characters.
 */
import { Component, Input } from '@angular/core';
import type { AlertContent } from '../../core/models/screens/alert-content';
import { CmsDataDirective } from '../directives/cms-data-directive';

/** The description of an alert: one text as a paragraph, several as a list. Only texts of ours may hold markup. */
@Component({
  selector: 'app-alert-text',
  template: `
    @if (texts.length > 1) {
      <ul>
        @for (text of texts; track $index) {
          @if (content.formatted) {
            <li [cmsData]="text"></li>
          } @else {
            <li>{{ text }}</li>
          }
        }
      </ul>
    } @else if (texts.length && content.formatted) {
      <div [cmsData]="texts[0]"></div>
    } @else if (texts.length) {
      <p>{{ texts[0] }}</p>
    }
  `,
  styles: `
    :host {
      display: block;
      overflow-wrap: anywhere;
      font-size: var(--text-p1);
      line-height: 1.5;

      &:empty {
        display: none;
      }
    }

    p {
      white-space: pre-line;
    }

    ul {
      display: grid;
      gap: 6px;
      padding-left: 20px;
      list-style: disc;
      text-align: left;
    }
  `,
  imports: [CmsDataDirective],
})
export class AlertTextComponent {
  @Input({ required: true }) content!: AlertContent;

  /**
   * Blank entries go before the template counts: `['Closed', '']` becomes one paragraph, not a
   * list with an empty point. A missing description gives an empty list.
   */
  protected get texts(): string[] {
    return (this.content.description ?? []).filter((text) => text != null && text !== '');
  }
}
