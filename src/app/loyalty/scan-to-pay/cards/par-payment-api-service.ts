import { Injectable, inject } from '@angular/core';
import { firstValueFrom } from 'rxjs';
import { ApiHelper } from '../../../api/request/api-helper';
import type { QuorvaRequestOptions } from '../../../api/request/quorva-request-options';
import type { Source } from '../../../core/models/base-model';
import { ParPaymentCard } from '../../../core/models/loyalty/par-payment-card';
import type { ScanCodeRequest } from '../../../core/models/loyalty/scan-code-request';
import { SingleScanToken } from '../../../core/models/loyalty/single-scan-token';
import { settingsStore } from '../../../core/settings/settings-store';
import { apiPath } from '../../../core/util/addresses/api-path';
import { failureStatus } from '../../../core/util/failures';
import { valueAt } from '../../../core/util/outside-data';
import { PaymentError, answerOf, firstText } from './payment-error';

const NO_CARDS = 'No payment card has been found for this user';

/** Saved cards and codes for paying at the till. Every operation rejects with a `PaymentError`. */
@Injectable({ providedIn: 'root' })
export class ParPaymentApiService {
  private readonly apiHelper = inject(ApiHelper);
  private readonly client = settingsStore.apiClientId;
  private readonly adapter_code = settingsStore.parPayments?.adapter_code ?? 'par_payment';

  /** Empty only when the service says that there are none. */
  async getCreditCards(): Promise<ParPaymentCard[]> {
    const { client, adapter_code } = this;
    const params = this.apiHelper.createParams([['client', client!], ['adapter_code', adapter_code], now()]);
    try {
      return cardsOf(await this.request('get', 'payment_cards', { params }));
    } catch (failure) {
      return this.handleEmptyCardResponse(PaymentError.fromApiError(failure), [404]);
    }
  }

  /** The form for a new card, as the text that came. */
  async getNewCreditCardIFrame(): Promise<string> {
    const params = this.apiHelper.createParams([now()]);
    try {
      return await this.request<string>('get', 'iframe_payments/new', { params, responseType: 'text' });
    } catch (failure) {
      throw PaymentError.fromApiError(failure);
    }
  }

  /** Saves the card that the form has approved; gives all cards. */
  async addNewCreditCard(transaction_token: string, name: string, preferred = true): Promise<ParPaymentCard[]> {
    const { client, adapter_code } = this;
    const body = { client, transaction_token, adapter_code, preferred, billing_info: { name } };
    try {
      return cardsOf(await this.request('post', 'payment_cards', { body }));
    } catch (failure) {
      const body = answerOf(failure);
      const detail = ['message', 'error', 'errors'].map((name) => firstText(valueAt(body, name))).find(Boolean);
      return this.handleEmptyCardResponse(PaymentError.fromIframeError(detail));
    }
  }

  async generateSingleScanCode(body: ScanCodeRequest): Promise<SingleScanToken> {
    try {
      return new SingleScanToken(await this.request<Source<SingleScanToken>>('post', 'single_scan_tokens', { body }));
    } catch (failure) {
      throw PaymentError.fromScanCodeGenError(failure);
    }
  }

  /** Gives the cards that remain. The card may be gone though the answer was lost: after a failure the list tells. */
  async removePaymentCard(uuid: string): Promise<ParPaymentCard[]> {
    try {
      return await this.changeCard('delete', uuid);
    } catch (failure) {
      const cards = await this.getCreditCards().catch(() => null);
      if (!cards || cards.some((card) => card.uuid === uuid)) throw failure;
      return cards;
    }
  }

  /** Gives all cards after the change. */
  updatePaymentCardPreference(uuid: string, preferred: boolean): Promise<ParPaymentCard[]> {
    return this.changeCard('put', uuid, { client: this.client, preferred });
  }

  private async changeCard(method: string, uuid: string, body?: object): Promise<ParPaymentCard[]> {
    try {
      return cardsOf(await this.request(method, apiPath`payment_cards/${uuid}`, { body }));
    } catch (failure) {
      if (failureStatus(failure) === 404) return this.getCreditCards(); // this card is gone, but there may be others
      // a server in trouble has changed nothing: an empty list would tell the guest that their cards are gone
      return this.handleEmptyCardResponse(PaymentError.fromApiError(failure));
    }
  }

  /** The service reports a guest without cards as a failure. */
  private handleEmptyCardResponse(error: PaymentError, emptyStatuses: number[] = []): ParPaymentCard[] {
    if (emptyStatuses.includes(failureStatus(error)!) || error.userMessage.includes(NO_CARDS)) return [];
    throw error;
  }

  private request<T>(method: string, path: string, options: Partial<QuorvaRequestOptions>): Promise<T> {
    const url = `${settingsStore.apiBaseUrl}/punchh/api2/mobile/` + path;
    return firstValueFrom(this.apiHelper.quorvaRequest<T>({ method, url, ...options }));
  }
}

/** Keeps an earlier answer from being used again. */
const now = (): [string, string] => ['_t', String(Date.now())];

function cardsOf(answer: unknown): ParPaymentCard[] {
  return Array.isArray(answer) ? answer.map((card) => new ParPaymentCard(card)) : [];
}
