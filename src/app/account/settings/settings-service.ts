/*
 * Builds the form for a guest's contact choices, reduces saved addresses to one per place, and
 * opens a mail address in the mail composer or the browser. Addresses that repeat a place can also
 * be deleted from the account, and a set of ids shared by all callers keeps a deletion from being
 * sent twice. Failures of deleting and composing are caught here, so callers don't see them.
 */
import { Injectable, inject } from '@angular/core';
import { FormControl, FormGroup } from '@angular/forms';
import { Platform } from '@ionic/angular/platform';
import { NativeShellService } from '../../core/flows/native-shell-service';
import { type Address, onePerPlace } from '../../core/models/places/address';
import type { ContactOptions } from '../../core/models/guests/contact-options';
import type { User } from '../../core/models/guests/user';
import { settingsStore } from '../../core/settings/settings-store';
import { AppStateActions } from '../../core/state/actions/app-state-actions';
import { LoggerService } from '../../core/util/logger-service';

/** What the settings page does that needs no screen. */
@Injectable({ providedIn: 'root' })
export class SettingsService {
  private readonly appStateActions = inject(AppStateActions);
  private readonly nativeShellService = inject(NativeShellService);
  private readonly platform = inject(Platform);
  private readonly loggerService = inject(LoggerService).for('SettingsService');
  /** A list read before the deletion was done still holds them. */
  private readonly deletedAddresses = new Set<unknown>();

  async createContactOptionsForm(user?: User | null, options?: ContactOptions | null): Promise<FormGroup> {
    // With salesForceProfile the form has the single control optin, so callers can't count on the
    // other four.
    if (settingsStore.salesForceProfile) return new FormGroup({ optin: new FormControl(user?.quorva?.smsOptIn) });
    // The ?? chains keep a stored false: emailreceipts false in the options wins over emailOptIn
    // true. For sms_opt_in, || lets a true from either source win.
    return new FormGroup({
      optin: new FormControl(options?.optin ?? false),
      emailreceipts: new FormControl(options?.emailreceipts ?? user?.emailOptIn ?? true),
      sms_opt_in: new FormControl(!!(options?.sms_opt_in || user?.smsOptIn)),
      marketing_email_subscription: new FormControl(user?.emailOptIn ?? false),
      marketing_pn_subscription: new FormControl(user?.pushOptIn ?? false),
    });
  }

  /**
   * One entry for each place. Checkouts save the same address again and again; the repeats are also deleted from the account.
   */
  filterDuplicateAddresses(addresses?: Address[] | null): Address[] {
    const places = onePerPlace(addresses);
    // Compares object identity, so places must hold the very objects of the list; a copy would
    // count as a repeat and could be deleted.
    const repeats = (addresses ?? []).filter((address) => !places.includes(address));
    if (settingsStore.autoDeleteDuplicateAddresses) repeats.forEach((address) => this.deleteRepeat(address));
    return places;
  }

  async openEmail(address: string): Promise<void> {
    if (this.platform.is('hybrid') && settingsStore.isMobileApp && (await this.composeMail(address))) return;
    await this.nativeShellService.launchBrowser(address);
  }

  private deleteRepeat(address: Address): void {
    if (this.deletedAddresses.has(address.id)) return;
    // Marked before the request, so a second call during the deletion stops above. The id stays
    // after a failure too.
    this.deletedAddresses.add(address.id);
    this.appStateActions.deleteUserDeliveryAddress(address).catch(() => {
      // it isn't shown, and the next start tries again
    });
  }

  private async composeMail(address: string): Promise<boolean> {
    try {
      // Loaded inside the try, so a plugin that can't be loaded also gives false and openEmail
      // goes on to the browser.
      const { EmailComposer } = await import('capacitor-email-composer');
      if (!(await EmailComposer.hasAccount()).hasAccount) return false;
      await EmailComposer.open({ to: [address.replace(/^mailto:/, '')], subject: 'Cancel Account', body: '' });
      return true;
    } catch (failure) {
      this.loggerService.error('no mail composed', failure);
      return false;
    }
  }
}
