import { inject } from '@angular/core';
import { type ContentImage, QuorvaCMSService } from '../../../api/clients/quorva-cms-service';
import { AlertContent } from '../../models/screens/alert-content';
import { CmsContent } from '../../models/screens/cms-content';
import { failureMessage } from '../../util/failures';
import { LoggerService } from '../../util/logger-service';
import { isShownAt } from './content-window';
import { OperationGroup } from './operation-group';

/** A yes-or-no question in the app alert. */
export interface Question {
  title: string;
  description?: unknown;
  /** The description is a text of ours with markup, not a server's. */
  formatted?: boolean;
  /** Label of the button that means yes. */
  button: string;
  /** Label of the button that means no; without one, closing the alert does. */
  closeButton?: string;
  subTitle?: string;
  /** Some names have a layout of their own. */
  name?: string;
  cssClass?: string;
  /** Also asks for the name of a favourite, which then stands in the state (`favoriteName`). */
  hasFormField?: boolean;
  backdropDismiss?: boolean;
  canDismiss?: boolean;
  /** At most once a run; needs a name. The answer never comes when it was shown before. */
  once?: boolean;
}

/** The positional arguments of `openAlertModalWith`; `AlertContent` says what each means. */
export type AlertArguments = [
  title?: string | null,
  description?: unknown,
  button?: string,
  subTitle?: string,
  closeButton?: string,
  hasCloseButton?: boolean,
  hasFormField?: boolean,
  callback?: (answer: unknown) => void,
  name?: string,
  once?: boolean,
  systemAlert?: boolean,
  cancelTriggersCallback?: boolean,
  forceSystemAlert?: boolean,
  backdropDismiss?: boolean,
  canDismiss?: boolean,
  cssClass?: string,
  assetSrcPath?: string,
];

const ALERT_FIELDS = [
  'title',
  'description',
  'button',
  'subTitle',
  'closeButton',
  'hasCloseButton',
  'hasFormField',
  'callback',
  'name',
  'once',
  'systemAlert',
  'cancelTriggersCallback',
  'forceSystemAlert',
  'backdropDismiss',
  'canDismiss',
  'cssClass',
  'assetSrcPath',
] as const;

/** Alerts and the content that the restaurant's staff manages. */
export class ViewOperations extends OperationGroup {
  private readonly quorvaCMSService = inject(QuorvaCMSService);
  private readonly logger = inject(LoggerService).for('AppStateActions');

  openAlertModalWith(...values: AlertArguments): void {
    const given = Object.fromEntries(ALERT_FIELDS.map((field, position) => [field, values[position]]));
    const { title, description, button = 'OK' } = given;
    const content = new AlertContent({
      ...given,
      title: title || 'Alert',
      description: this.facade.getFormattedDescription(description),
      button,
    });
    this.facade.openAlertModal(content);
  }

  /** The alert calls back with the guest's answer, then once more when it has closed: the first call counts. */
  ask({ description, ...question }: Question): Promise<boolean> {
    return new Promise((resolve) => {
      const content = new AlertContent({
        ...question,
        description: description == null ? [] : this.facade.getFormattedDescription(description),
        hasCloseButton: Boolean(question.closeButton),
        callback: (answer: unknown) => resolve(answer === true),
      });
      this.facade.openAlertModal(content);
    });
  }

  openModalWithErrors(title: string, subTitle?: string, button?: string): void {
    const errors: unknown = this.state.errors;
    if (errors) this.facade.openAlertModalWith(title, Array.isArray(errors) ? [...errors] : errors, button, subTitle);
  }

  /** The alert's lines; a record among them is a failure, of which the guest reads the message. */
  getFormattedDescription(description: unknown): unknown[] {
    const entries: unknown[] = Array.isArray(description) ? description : [description];
    return entries.map((entry) => (typeof entry === 'object' ? failureMessage(entry) : entry));
  }

  async getWelcomeModal(): Promise<void> {
    const content = await this.quorvaCMSService.getCMSModal(CmsContent.MODAL);
    if (!content || !isShownAt(content, new Date())) return;
    const alert = new AlertContent({
      title: content.title1 || ' Rewards member? Don’t forget to sign in.',
      description: [content.body || 'Not a  Rewards member? Sign up now to earn FREE stuff!'],
      formatted: true,
      button: content.cta1Label || content.cta1Alt || 'OK',
      name: 'global-alert-from-api',
      once: true,
    });
    this.facade.openAlertModal(alert);
  }

  async getModalPopup(): Promise<unknown> {
    return this.quorvaCMSService.getModalPopupCMS().catch((failure: unknown) => this.logger.error('error - ', failure));
  }

  async getContentImage(page: string): Promise<ContentImage | null | undefined> {
    try {
      const { content } = (await this.quorvaCMSService.getContentImageCMS()) ?? {};
      return content ? (content.find((item) => item.page?.toLowerCase() === page) ?? null) : undefined;
    } catch (failure) {
      this.logger.error('error - ', failure);
      return undefined;
    }
  }
}
