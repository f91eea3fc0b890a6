import { EnvironmentInjector, Injectable, Injector, inject } from '@angular/core';
import type { ModalOptions } from '@ionic/angular';
import { AngularDelegate } from '@ionic/angular/common/providers/angular-delegate';
import { OverlayBaseController } from '@ionic/angular/common/utils/overlay';
import { modalController } from '@ionic/core/components';

/**
 * The interface kit's modals. The kit's own class of this name brings the modal's code into every first download; this one
 * stands in its place (see "paths" in tsconfig.json) and fetches it with the first modal. Only `DialogOpener` creates them.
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
    // Whatever stands in the modal gets a controller of its own, which closes this modal and not an alert that lies on top.
    const own: ModalController = Object.create(this);
    own.dismiss = (data, role, id) => (id ? this.dismiss(data, role, id) : modal.dismiss(data, role));
    const inside = Injector.create({
      providers: [{ provide: ModalController, useValue: own }],
      parent: injector ?? this.injector,
    });
    const delegate = this.angularDelegate.create(this.environmentInjector, this.injector, 'modal', inside);
    const modal = await super.create({ ...options, delegate });
    return modal;
  }
}
