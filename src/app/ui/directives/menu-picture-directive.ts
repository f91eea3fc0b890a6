import { Directive, ElementRef, inject } from '@angular/core';
import { settingsStore } from '../../core/settings/settings-store';

/** Shows the blank picture in place of one that the server doesn't have. */
@Directive({ selector: 'img[appMenuPicture]', host: { '(error)': 'showBlank()' } })
export class MenuPictureDirective {
  private readonly picture = inject<ElementRef<HTMLImageElement>>(ElementRef).nativeElement;

  protected showBlank(): void {
    const blank = settingsStore.emptyProductImage;
    if (blank && this.picture.getAttribute('src') !== blank) this.picture.src = blank; // that one may be missing, too
  }
}
