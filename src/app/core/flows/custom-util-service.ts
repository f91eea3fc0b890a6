import { Injectable, inject } from '@angular/core';
import { ModalController } from '@ionic/angular/modal-controller';
import type { Order } from '../models/orders/order';
import { AppStateActions } from '../state/actions/app-state-actions';
import { LocalAppStateSelectors } from '../state/local-app-state-selectors';
import { onCateringSite } from '../util/addresses/catering-site';
import { failureKind } from '../util/failures';
import { LoggerService } from '../util/logger-service';
import { valueAt } from '../util/outside-data';
import { UtilService } from '../util/util-service';

export interface CampaignDates {
  campStartDate: string;
  campEndDate: string;
}

/** The brand's own helpers. Not bound in place of `UtilService`: a page asks for the one whose rules it wants. */
@Injectable({ providedIn: 'root' })
export class CustomUtilService extends UtilService {
  private readonly localAppStateSelectors = inject(LocalAppStateSelectors);
  private readonly appStateActions = inject(AppStateActions);
  private readonly modalController = inject(ModalController);
  private readonly loggerService = inject(LoggerService).for('CustomUtilService');

  /**
   * Names every refused field: "is invalid, is taken Try again. ". Empty for a record without fields, so that the page can
   * use words of its own.
   */
  override extractErrorMessage(error: unknown): string {
    if (failureKind(error) !== 'refusal') return this.getErrorMessage(error); // only a refusal names fields
    const source = valueAt(error, 'error', 'errors') ?? valueAt(error, 'errors') ?? valueAt(error, 'error') ?? error;
    if (source == null || typeof source === 'string') return source || this.getErrorMessage(error);
    const fields = Object.values(source);
    const texts = fields.map((field) => {
      if (Array.isArray(field) && field.length > 1) return `${field.join(', ')} `;
      const text = Array.isArray(field) ? field[0] : field;
      return typeof text === 'string' && text ? text.replace(/\.?$/, '. ') : ''; // the rest are numbers for programs
    });
    return [...new Set(texts)].join('') || (fields.length ? this.getErrorMessage(error) : '');
  }

  /** When the campaign on the guest's dashboard runs, as the restaurant's staff has set it; null without one. */
  async getCampaignDates(): Promise<CampaignDates | null> {
    try {
      const { adminOptions } = this.localAppStateSelectors.snapshot;
      const option = (name: string) => adminOptions.find((entry) => entry.name.trim() === name);
      const [start, end] = [option('start_campaign'), option('end_campaign')];
      return start && end ? { campStartDate: start.value, campEndDate: end.value } : null;
    } catch (failure) {
      this.loggerService.error('Error fetching campaign dates:', failure);
      return null;
    }
  }

  isCampaignActive(start: string, end: string): boolean {
    const now = Date.now();
    return now >= Date.parse(start) && now < Date.parse(end);
  }

  isCateringPage(): boolean {
    return onCateringSite();
  }

  /** Turns a recent order back into the basket, after asking when that costs the guest a filled bag; true when it is. */
  async modifyOrder(order: Order): Promise<boolean> {
    const modal = await this.modalController.getTop(); // the order may be shown in one
    if (!(await this.appStateActions.mayReplaceBasket('modify'))) return false;
    try {
      await this.appStateActions.modifyRecentOrder(order);
      return true;
    } finally {
      await modal?.dismiss().catch(() => false); // the guest may have closed it
    }
  }
}
