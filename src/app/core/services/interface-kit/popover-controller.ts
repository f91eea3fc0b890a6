/*
 * Creates popovers on demand. `create` first imports and registers the popover element, then
 * builds a delegate for Angular content and leaves the rest to the base class, which works through
 * the core `popoverController`.
 */
import { EnvironmentInjector, Injectable, Injector, inject } from '@angular/core';
import type { PopoverOptions } from '@ionic/angular';
import { AngularDelegate } from '@ionic/angular/common/providers/angular-delegate';
import { OverlayBaseController } from '@ionic/angular/common/utils/overlay';
import { popoverController } from '@ionic/core/components';

/** The interface kit's popovers, fetched with the first one; stands in the place of the kit's class like `ModalController`. */
@Injectable({ providedIn: 'root' })
export class PopoverController extends OverlayBaseController<PopoverOptions, HTMLIonPopoverElement> {
  private readonly angularDelegate = inject(AngularDelegate);
  private readonly environmentInjector = inject(EnvironmentInjector);
  private readonly injector = inject(Injector);

  constructor() {
    super(popoverController);
  }

  override async create({ injector, ...options }: PopoverOptions): Promise<HTMLIonPopoverElement> {
    const { defineCustomElement } = await import('@ionic/core/components/ion-popover.js');
    defineCustomElement();
    // The caller's `injector` is taken out of the options and reaches the content through the
    // delegate, undefined if none was given. Unlike a modal's content, a popover's gets no
    // controller of its own.
    const delegate = this.angularDelegate.create(this.environmentInjector, this.injector, 'popover', injector);
    return super.create({ ...options, delegate });
  }
}
