import { ChangeDetectionStrategy, Component, Input, ViewEncapsulation } from '@angular/core';

/** An icon of the sprite: `<svg type="close-16" aria-hidden="true"></svg>`. It takes the colour of the text. */
@Component({
  selector: 'svg[type]',
  template: '<svg:use [attr.xlink:href]="\'assets/images/sprite.svg#\' + type" />',
  styleUrl: './svg-icon-component.scss',
  host: { class: 'icon', '[class]': 'size' },
  encapsulation: ViewEncapsulation.None, // so that the part that holds the icon can size it
  changeDetection: ChangeDetectionStrategy.OnPush,
})
export class SvgIconComponent {
  @Input({ required: true }) type = '';

  /** The drawings are made for the size in their name; on screen the small ones are a little larger. */
  protected get size(): string {
    return `icon-${/\d+/.exec(this.type)?.[0] ?? ''}`;
  }
}
