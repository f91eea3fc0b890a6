import { PlatformLocation } from '@angular/common';
import { Injectable, inject } from '@angular/core';
import type { ModalOptions as KitOptions } from '@ionic/angular';
import { ModalController } from '@ionic/angular/modal-controller';
import { Subject, Subscription, filter, fromEvent } from 'rxjs';
import type { ModalOptions } from '../../core/models/screens/modal-options';
import { focusPageHeading } from '../../core/services/page/page-heading';
import { settingsStore } from '../../core/settings/settings-store';
import { AppStateSelectors } from '../../core/state/app-state-selectors';
import { isOnTop } from './top-layer';

export interface DialogOptions extends KitOptions {
  /** Escape doesn't close it. With `backdropDismiss` off alone it does: that only guards against a stray tap. */
  unskippable?: boolean;
  /** It holds nothing of the guest's, and stays when they sign out. */
  outlastsGuest?: boolean;
  /** The dialog closes with it: a promise of the end of the page that it belongs to, for one. */
  closesWith?: Promise<unknown>;
}

export interface Dismissal<T> {
  /** The guest's answer; absent when they gave none. */
  data?: T;
  role?: string;
  /** The guest has gone back or signed out, or this was the second press: whoever asked must not lead them on. */
  abandoned?: boolean;
  /** Resolves when the dialog is off the screen. */
  gone?: Promise<unknown>;
}

/**
 * The one way to open a dialog. There is never a second copy of it; it closes on Escape, on Back and when the guest
 * changes; and the focus, which the interface kit keeps inside, returns to where it was.
 */
@Injectable({ providedIn: 'root' })
export class DialogOpener {
  private readonly modalController = inject(ModalController);
  private readonly platformLocation = inject(PlatformLocation);
  private readonly appStateSelectors = inject(AppStateSelectors);

  private readonly shown = new Set<unknown>();
  /** What had the focus before the dialog that is closing now; one that follows on its heels gives it back there. */
  private closingOpener: Element | null = null;
  private readonly leaving = new Subject<void>();
  /** Resolves when the dialog that is closing, if any, has given the focus back. */
  closed: Promise<unknown> = Promise.resolve();

  /**
   * Resolves when the dialog begins to close, and at once when this component is in a dialog already. `overrides` are laid
   * over the options.
   */
  async open<T = unknown>(options: DialogOptions, overrides?: ModalOptions | null): Promise<Dismissal<T>> {
    if (this.shown.has(options.component)) return { role: 'duplicate', abandoned: true };
    this.shown.add(options.component);
    const listening = new Subscription();
    const isNarrow = window.innerWidth < (settingsStore.modalMobileBreakpoint ?? 1024);
    try {
      return await this.show<T>({ ...options, ...overrides?.default, ...(isNarrow && overrides?.mobile) }, listening);
    } finally {
      listening.unsubscribe();
      this.shown.delete(options.component);
    }
  }

  /** For a link that leads to another page. Dialogs close as on Back; one that neither Escape nor a sign-out closes stays. */
  leaveAll(): void {
    this.leaving.next();
  }

  private async show<T>(options: DialogOptions, listening: Subscription): Promise<Dismissal<T>> {
    const { unskippable, outlastsGuest, closesWith, ...kitOptions } = options;
    const opener = this.closingOpener ?? document.activeElement;

    // From now on: on a slow line the guest may be gone before the dialog is there.
    let abandoned = false;
    const left = new Promise<unknown>((leave) => {
      listening.add(this.platformLocation.onPopState(leave));
      if (!unskippable || !outlastsGuest) listening.add(this.leaving.subscribe(leave));
      if (!outlastsGuest) listening.add(this.appStateSelectors.guestChanged.subscribe(leave));
      void closesWith?.then(leave);
    }).then(() => (abandoned = true));

    // eslint-disable-next-line no-restricted-syntax -- this is the one place
    const dialog = await this.modalController.create(kitOptions);
    if (abandoned) {
      dialog.remove();
      return { role: 'abandoned', abandoned };
    }
    const dismissal = dialog.onWillDismiss<T>();
    const gone = dialog.onDidDismiss().then(() => {
      dialog.remove(); // the kit tells first and removes afterwards, and would hold on to the focus
      returnFocus(opener);
    });
    dialog.addEventListener('ionModalDidPresent', () => nameAndDescribe(dialog), { once: true });
    if (!unskippable && kitOptions.backdropDismiss === false) {
      const keys = fromEvent<KeyboardEvent>(document, 'keydown');
      const escapes = keys.pipe(filter(({ key }) => key === 'Escape' && isOnTop(dialog)));
      listening.add(escapes.subscribe(() => void dialog.dismiss(undefined, 'escape')));
    }
    const presented = dialog.present();
    stayWhileOpening(dialog, presented);
    void left.then(() => listening.closed || dialog.dismiss(undefined, 'abandoned'));
    await presented;

    const { data, role } = await dismissal;
    this.closingOpener = opener;
    this.closed = gone;
    void gone.then(() => (this.closingOpener = null));
    return { data, role, abandoned, gone };
  }
}

/** Unless the page has put it somewhere meanwhile. What opened the dialog may be gone by now, or was nothing on the page. */
function returnFocus(opener: Element | null): void {
  if (document.activeElement === document.body) (opener as HTMLElement | null)?.focus();
  if (document.activeElement === document.body) focusPageHeading();
}

/** A tap beside a dialog that is only coming up was meant for the page, and would close it. */
function stayWhileOpening(dialog: HTMLElement, presented: Promise<void>): void {
  const judge = (tap: MouseEvent): void => {
    if (tap.target === dialog) tap.stopImmediatePropagation();
  };
  const opened = () => dialog.removeEventListener('click', judge, { capture: true });
  dialog.addEventListener('click', judge, { capture: true });
  presented.then(opened, opened);
}

/** The kit's dialog proper lies in a shadow root, where ids of the page find nothing; it gets the texts themselves. */
function nameAndDescribe(dialog: HTMLElement): void {
  const copy = (reference: string, attribute: string): void => {
    const text = document.getElementById(dialog.getAttribute(reference) ?? '')?.textContent?.trim();
    if (text) dialog.shadowRoot?.querySelector('[role="dialog"]')?.setAttribute(attribute, text);
  };
  copy('aria-labelledby', 'aria-label');
  copy('aria-describedby', 'aria-description');
}
