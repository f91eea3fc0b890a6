import { Injectable, inject } from '@angular/core';
import type { FormGroup } from '@angular/forms';
import { settingsStore } from '../settings/settings-store';
import { AppStateActions } from '../state/actions/app-state-actions';
import { AppStateSelectors } from '../state/app-state-selectors';
import { decipher, encipher } from '../util/cipher';

/** Keeps the sign-in address that the guest asked the form to remember: enciphered, until the app ends or the month does. */
@Injectable({ providedIn: 'root' })
export class HandleRememberMeService {
  private readonly appStateActions = inject(AppStateActions);
  private readonly appStateSelectors = inject(AppStateSelectors);

  encryptRememberMe(text: string, phrase: string): string {
    return encipher(text, phrase);
  }

  /** Null when the phrase doesn't open the text. */
  decryptRememberMe(text: string, phrase: string): string | null {
    return decipher(text, phrase);
  }

  getRememberMeEmailDecrypted(): string | null {
    const riddle = this.appStateSelectors.snapshot.riddleInTheDark;
    if (!riddle) return null;
    const email = this.decryptRememberMe(riddle, this.phrase());
    if (!email) this.appStateActions.setRiddleInTheDark(null);
    return email || null;
  }

  /** Remembers the form's address when its box is ticked; an address remembered before stays when it isn't. */
  rememberAndEncryptEmail(form: FormGroup): void {
    const { rememberMe, email } = form.value;
    if (rememberMe) this.appStateActions.setRiddleInTheDark(this.encryptRememberMe(email, this.phrase()));
  }

  /** Never stored: it is made of the client id and the month, such as "03/25". */
  private phrase(): string {
    const now = new Date();
    const month = String(now.getMonth() + 1).padStart(2, '0');
    return `${settingsStore.apiClientId}${month}/${String(now.getFullYear()).slice(-2)}`;
  }
}
