import { EnvironmentInjector, Injectable, Injector, inject } from '@angular/core';
import type { ModalOptions } from '@ionic/angular';
import { AngularDelegate } from '@ionic/angular/common/providers/angular-delegate';
import { OverlayBaseController } from '@ionic/angular/common/utils/overlay';
import { modalController } from '@ionic/core/components';

/**
 * The interface kit's modals. The kit's own class of this name brings the modal's code into every first download; this one
 * stands in its place (see "paths" in tsconfig.json) and fetches it with the first modal.
 */
@Injectable({ providedIn: 'root' })
export class ModalController extends OverlayBaseController<ModalOptions, HTMLIonModalElement> {
  private readonly angularDelegate = inject(AngularDelegate);
  private readonly environmentInjector = inject(EnvironmentInjector);
  private readonly injector = inject(Injector);

  constructor() {
    super(modalController);
  }

  override async create({ injector, ...options }: ModalOptions): Promise<HTMLIonModalElement> {
    const { defineCustomElement } = await import('@ionic/core/components/ion-modal.js');
    defineCustomElement();
    const delegate = this.angularDelegate.create(this.environmentInjector, this.injector, 'modal', injector);
    const modal = await super.create({ ...options, delegate });
    modal.addEventListener('ionModalDidPresent', () => nameByTitle(modal), { once: true });
    return modal;
  }
}

/** The kit's dialog proper is a part inside the modal, where `aria-labelledby` finds nothing of the page. */
function nameByTitle(modal: HTMLElement): void {
  const title = document.getElementById(modal.getAttribute('aria-labelledby') ?? '')?.textContent?.trim();
  if (title) modal.shadowRoot?.querySelector('[role="dialog"]')?.setAttribute('aria-label', title);
}
