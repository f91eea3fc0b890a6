/*
 * Fills a dialog that warns before a change of site and, on consent, opens the other site's menu.
 * `isCateringMenu` settles both the texts and the destination, so the two stay in step. The close
 * control and the second button just dismiss the dialog; the first button launches the menu and
 * then dismisses it too.
 */
import { Component, Input, inject } from '@angular/core';
import { ModalController } from '@ionic/angular/modal-controller';
import { TranslatePipe } from '@ngx-translate/core';
import { BrowserLauncherService } from '../../core/services/page/browser-launcher-service';
import { settingsStore } from '../../core/settings/settings-store';
import { DialogHeadComponent } from '../dialog/dialog-head-component';

/** Asks guests with a filled bag before they change between the ordering site and its catering twin. */
@Component({
  selector: 'app-custom-warning-modal',
  imports: [DialogHeadComponent, TranslatePipe],
  template: `
    <app-dialog-head
      headingId="catering-switch-warning-title"
      [heading]="texts + '.heading' | translate"
      (closed)="dismissModal()"
    />
    <div class="dialog-body">
      <p id="catering-switch-warning-desc" class="p1">{{ texts + '.description' | translate }}</p>
      <button type="button" class="btn--primary" (click)="navigateTochoice()">
        {{ texts + '.primary_button' | translate }}
      </button>
      <button type="button" class="btn--text-link" (click)="dismissModal()">
        {{ texts + '.secondary_text' | translate }}
      </button>
    </div>
  `,
  host: { class: 'dialog' },
})
export class CustomWarningModalComponent {
  /** The guest is about to leave the catering site; else, to go there. */
  @Input() isCateringMenu = false;

  private readonly modalController = inject(ModalController);
  private readonly browserLauncherService = inject(BrowserLauncherService);

  /**
   * Prefix of the translation keys: with `isCateringMenu` true the title is read from
   * `CateringWarningModal.heading`. Both groups need the same four keys below it.
   */
  protected get texts(): string {
    return this.isCateringMenu ? 'CateringWarningModal' : 'PersonalMenuWarningModal';
  }

  /**
   * Passes no data, so whoever opened the dialog can't tell from its result which button was
   * pressed.
   */
  dismissModal(): void {
    void this.modalController.dismiss();
  }

  navigateTochoice(): void {
    // Read at the press, so the addresses are those that the settings hold by then.
    const { mealTimeMenubaseUrl, cateringbaseUrl } = settingsStore;
    void (this.isCateringMenu
      ? this.browserLauncherService.launchBrowser(`${mealTimeMenubaseUrl}/menu`, false, '_self')
      : this.browserLauncherService.launchBrowser(`${cateringbaseUrl}/menu`));
    // Doesn't wait for the launch: the dialog goes while the menu may still be opening.
    this.dismissModal();
  }
}
