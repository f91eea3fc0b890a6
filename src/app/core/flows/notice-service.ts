import { Injectable, inject } from '@angular/core';
import { TranslateService } from '@ngx-translate/core';
import { AppStateActions } from '../state/actions/app-state-actions';

/** The app alert with a message and "Okay", under each of its usual titles. Questions go through the facade's `ask`. */
@Injectable({ providedIn: 'root' })
export class NoticeService {
  private readonly appStateActions = inject(AppStateActions);
  private readonly translateService = inject(TranslateService);

  alert(message: string): void {
    this.show('Common.Labels.Alert', message);
  }

  error(message: string): void {
    this.show('Error.basic.title', message, 'Error.basic.buttonLabel');
  }

  somethingWrong(message: string): void {
    this.show('Error.something_wrong', message);
  }

  private show(title: string, message: string, button = 'Common.Labels.Okay'): void {
    const text = (key: string): string => this.translateService.instant(key);
    this.appStateActions.openAlertModalWith(text(title), message, text(button));
  }
}
