import { BaseModel, type Source } from '../base-model';

export class AlertContent extends BaseModel {
  title: string | null = null;
  /** A text for each paragraph; shown as plain text unless `formatted` is set. */
  description: string[] | null = null;
  /** The description is markup from managed content. Never set it for what a server says about a failure. */
  formatted = false;
  button: string | null = null;
  subTitle: string | null = null;
  leadText: string | null = null;
  closeButton: string | null = null;
  hasCloseButton = false;
  /** The body shows the form for the name of a favourite order. */
  hasFormField = false;
  /** Called twice: with the guest's answer, true or false, and again when the alert has gone. The first boolean counts. */
  callback: ((answer: unknown) => void) | null = null;
  name: string | null = null;
  /** Show it only when no alert of this name was shown since the app started. */
  once = false;
  systemAlert = true;
  cancelTriggersCallback = false;
  forceSystemAlert = false;
  backdropDismiss = true;
  canDismiss = true;
  cssClass: string | null = null;
  assetSrcPath: string | null = null;

  constructor(source?: Source<AlertContent>) {
    super();
    this.initialize(source);
  }
}
