import { Injectable, type Type, inject } from '@angular/core';
import { AlertContent } from '../../core/models/screens/alert-content';
import { ModalOptions } from '../../core/models/screens/modal-options';
import { AppStateActions } from '../../core/state/actions/app-state-actions';
import { DialogOpener } from '../dialog/dialog-opener';
import { ALERT_MODAL_ID, type AlertModalBase } from './alert-modal-base';

/**
 * Presents the app alerts, one after the other. Pages don't call it: they store their alert with `openAlertModalWith` or
 * `ask` of `AppStateActions`, and the tab frame hands it over.
 */
@Injectable({ providedIn: 'root' })
export class AlertService {
  private readonly dialogOpener = inject(DialogOpener);
  private readonly appStateActions = inject(AppStateActions);

  /** The alert that waits for its answer, and those behind it. */
  private unanswered: AlertContent[] = [];
  private lastGone: Promise<unknown> = Promise.resolve();

  /**
   * Resolves when the alert closes, with a text that says how; null when it was not shown: presenting failed, or the same
   * alert is open or waiting already. The content's callback gets the dismissal too, after the guest's own answer.
   */
  async constructAlertModal(
    content: AlertContent,
    component?: Type<AlertModalBase>,
    options = new ModalOptions(),
  ): Promise<string | null> {
    if (this.unanswered.some((other) => wording(other) === wording(content))) {
      content.callback?.({ data: undefined, role: 'duplicate' }); // who waits for an answer must not wait for ever
      return null;
    }
    this.unanswered.push(content);
    const previous = this.lastGone;
    let gone!: () => void;
    this.lastGone = new Promise<void>((resolve) => (gone = resolve));
    await previous;
    try {
      return await this.present(content, component, options, gone);
    } catch {
      gone(); // a dialog that can't be shown must not hold up the next one
      return null;
    } finally {
      this.forget(content);
    }
  }

  getDismissReason(role?: string): string {
    if (role === 'escape') return 'by pressing ESC';
    return role === 'backdrop' ? 'by clicking on a backdrop' : `with: ${role}`;
  }

  private async present(
    content: AlertContent,
    component: Type<AlertModalBase> | undefined,
    options: ModalOptions,
    gone: () => void,
  ): Promise<string> {
    const answer = (value: unknown): void => {
      this.forget(content); // the callback may raise the same alert again
      content.callback?.(value);
    };
    const { gone: offScreen, ...event } = await this.dialogOpener.open(
      {
        // eslint-disable-next-line no-restricted-syntax -- an alert belongs to no page, and its caller waits for an answer
        component: component ?? (await import('./alert-component')).AlertComponent,
        componentProps: { content: new AlertContent({ ...content, callback: answer }) },
        id: ALERT_MODAL_ID,
        cssClass: content.cssClass || 'global-alert',
        htmlAttributes: { 'aria-label': content.title || 'Alert' },
        backdropDismiss: content.backdropDismiss ?? true,
        canDismiss: content.canDismiss ?? true,
        unskippable: content.backdropDismiss === false,
        outlastsGuest: !content.hasCloseButton, // a message is still to be read; a question was the former guest's
      },
      options,
    );
    void Promise.resolve(offScreen).then(gone);
    if (event.abandoned) this.appStateActions.discardAlert();
    if (event.data) {
      answer(event.data);
      return `Closed with: ${event.data}`;
    }
    answer(event);
    this.appStateActions.closeAlertModal();
    return `Dismissed ${this.getDismissReason(event.role)}`;
  }

  private forget(content: AlertContent): void {
    this.unanswered = this.unanswered.filter((other) => other !== content);
  }
}

function wording({ name, title, subTitle, leadText, description, button, closeButton }: AlertContent): string {
  return JSON.stringify([name, title, subTitle, leadText, description, button, closeButton]);
}
