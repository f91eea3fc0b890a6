import { Injectable, type Type, inject } from '@angular/core';
import { PopoverController } from '@ionic/angular/popover-controller';
import { PopoverComponent } from './popover-component';

const SHOWN_FOR = 3000;

@Injectable({ providedIn: 'root' })
export class PopoverService {
  private readonly popoverController = inject(PopoverController);

  /** Resolves once the popover shows; it goes by itself after three seconds and takes neither focus nor taps meanwhile. */
  async presentPopover(
    event: Event | null | undefined,
    title: string,
    message: string,
    icon = 'gift',
    cssClass = 'anchor-top-right',
    component: Type<unknown> = PopoverComponent,
  ): Promise<void> {
    const popover = await this.popoverController.create({
      component,
      componentProps: { title, message, icon },
      event: event ?? undefined,
      cssClass,
      translucent: false,
      animated: false,
      showBackdrop: false,
      keyboardClose: false,
      focusTrap: false,
      htmlAttributes: { 'aria-modal': null },
    });
    // The kit takes the focus away from the page, which may only just have got it. It goes back in the same step: a page that
    // is beginning would find it lost, and give it to its heading.
    let focused = document.activeElement as HTMLElement | null;
    const follow = ({ target }: FocusEvent) => (focused = target as HTMLElement);
    const giveBack = () => {
      document.removeEventListener('focusin', follow);
      focused?.focus({ preventScroll: true });
    };
    document.addEventListener('focusin', follow);
    popover.addEventListener('ionPopoverWillPresent', giveBack, { once: true });
    await popover.present();
    setTimeout(() => void popover.dismiss(), SHOWN_FOR);
  }
}
