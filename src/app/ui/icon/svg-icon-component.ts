import { ChangeDetectionStrategy, Component, Input, ViewEncapsulation } from '@angular/core';

/**
 * An icon of the sprite: `<svg type="close-16"></svg>`. It takes the colour of the text, and screen readers pass over it:
 * the control that holds it carries the name.
 */
@Component({
  selector: 'svg[type]',
  template: '<svg:use [attr.xlink:href]="\'assets/images/sprite.svg#\' + type" />',
  styleUrl: './svg-icon-component.scss',
  host: { class: 'icon', '[class]': 'size', 'aria-hidden': 'true' },
  encapsulation: ViewEncapsulation.None, // so that the part that holds the icon can size it
  changeDetection: ChangeDetectionStrategy.OnPush,
})
export class SvgIconComponent {
  @Input({ required: true }) type = '';

  /** The drawings are made for the size in their name; on screen the small ones are a little larger. */
  protected get size(): string {
    return `icon-${/\d+/.exec(this.type)?.[0] ?? '24'}`;
  }
}
