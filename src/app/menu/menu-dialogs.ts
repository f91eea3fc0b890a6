/*
 * Opens the two dialogs of the menu through the shared DialogOpener. The promotion only hands over
 * its data. The category list also gets two emitters made for that call: the first to fire closes
 * it, and one of them calls the page back. Its opening and closing share one height animation, run
 * in opposite directions.
 */
import { EventEmitter, Injectable, inject } from '@angular/core';
import { AnimationController } from '@ionic/angular/animation-controller';
import { firstValueFrom, merge } from 'rxjs';
import { DialogOpener } from '../ui/dialog/dialog-opener';
import { CustomPopupModalComponent } from '../ui/promotion/custom-popup-modal-component';
import { CategoriesAllModalComponent } from './categories/categories-all-modal-component';
import type { ContentModalPopup } from './pop-ups/content-modal-popup';

type CategoryList = Pick<CategoriesAllModalComponent, 'activeCategory' | 'categories' | 'showMenuLink' | 'basePath'>;

/** The dialogs over the menu. Loaded when the first one opens: a guest who only browses never needs them. */
@Injectable({ providedIn: 'root' })
export class MenuDialogs {
  private readonly dialogOpener = inject(DialogOpener);
  private readonly animationController = inject(AnimationController);

  /** Resolves when the promotion begins to close. */
  async showPromotion(data: ContentModalPopup): Promise<void> {
    // An empty header counts as missing, so the label falls back to the title and then to
    // "Promotion".
    await this.dialogOpener.open({
      component: CustomPopupModalComponent,
      componentProps: { data },
      cssClass: 'popup-modal',
      htmlAttributes: { 'aria-label': data.header || data.title || 'Promotion' },
    });
  }

  /** `backToMenu` is called when the guest asks for the whole menu. */
  async showAllCategories(list: CategoryList, backToMenu: () => void): Promise<void> {
    const dismiss = new EventEmitter<void>();
    const routeBack = new EventEmitter<void>();
    // Subscribed before the closing promise is built, so `backToMenu` has run by the time that
    // promise resolves.
    routeBack.subscribe(backToMenu);
    await this.dialogOpener.open({
      closesWith: firstValueFrom(merge(dismiss, routeBack)),
      component: CategoriesAllModalComponent,
      componentProps: { ...list, dismiss, routeBack },
      backdropDismiss: true,
      cssClass: 'view-all-categories',
      htmlAttributes: { 'aria-label': 'All Categories' },
      enterAnimation: (dialog: HTMLElement) => this.unroll(dialog, '0', '100%'),
      // The reverse of the entrance: the height goes from 100% to 0.
      leaveAnimation: (dialog: HTMLElement) => this.unroll(dialog, '100%', '0'),
    });
  }

  private unroll(dialog: HTMLElement, from: string, to: string) {
    // The wrapper is looked up in the shadow root if the dialog has one, else among its own
    // descendants. It must exist when the animation is built.
    const wrapper = (dialog.shadowRoot ?? dialog).querySelector('.modal-wrapper')!;
    // Hidden overflow clips the list while the wrapper is still shorter than its content.
    return this.animationController
      .create()
      .addElement(wrapper)
      .duration(200)
      .easing('linear')
      .beforeStyles({ opacity: 1, overflow: 'hidden' })
      .fromTo('height', from, to);
  }
}
