import type { HttpHeaders } from '@angular/common/http';
import { Injectable, inject } from '@angular/core';
import type { CmsContent } from '../../core/models/screens/cms-content';
import type { Restaurant } from '../../core/models/stores/restaurant';
import { StateSummary } from '../../core/models/stores/state-summary';
import { settingsStore } from '../../core/settings/settings-store';
import { apiPath } from '../../core/util/addresses/api-path';
import { LoggerService } from '../../core/util/logger-service';
import { ApiHelper } from '../request/api-helper';
import { ClientRequests } from './client-requests';

/** The tips that a store suggests, each list with the percentages as `key`. */
export interface TippingOptions {
  success: boolean;
  data?: { pickup: { key: string }[]; delivery: { key: string }[] };
}

/** The picture that the staff has chosen for a page. */
export interface ContentImage {
  page?: string;
}

/** The brand's managed content and the platform's reference lists. */
@Injectable({ providedIn: 'root' })
export class QuorvaCMSService {
  private readonly clientRequests = inject(ClientRequests);
  private readonly apiHelper = inject(ApiHelper);
  private readonly loggerService = inject(LoggerService).for('QuorvaCMSService');

  createHeaders(pairs: [string, string][]): HttpHeaders {
    return this.apiHelper.createHeaders(pairs);
  }

  getCMSContent(ref: string): Promise<CmsContent> {
    return this.contentByRef('ContentPage', ref);
  }

  getCMSContentCard(ref: string): Promise<CmsContent> {
    return this.contentByRef('ContentCard', ref);
  }

  getCMSModal(ref: string): Promise<CmsContent> {
    return this.contentByRef('ContentModal', ref);
  }

  getHomepageBannerCMS(): Promise<CmsContent> {
    return this.contentByRef('ContentBanner', 'Homepage-banner');
  }

  /** The promotional pop-ups, ended and inactive ones too. */
  getModalPopupCMS(): Promise<{ content: unknown[] }> {
    return this.clientRequests.directBody({ method: 'get', url: contentUrl('ContentModalPopup', '/list') });
  }

  /** The pictures of the pages; each item names its `page`. */
  getContentImageCMS(): Promise<{ content?: ContentImage[] } | null> {
    return this.clientRequests.directBody({
      method: 'get',
      url: contentUrl('ContentImage', '/list'),
      query: [['showAll', true]],
    });
  }

  async getCountries(): Promise<unknown> {
    const countries = await this.clientRequests.directBody({
      method: 'get',
      url: `${settingsStore.apiBaseUrl}/countries`,
    });
    this.loggerService.log('r... ', countries);
    return countries;
  }

  /** The states and provinces that have stores, with their full names. */
  async getStates(): Promise<StateSummary[]> {
    const names: Record<string, string> = { ...settingsStore.states, ...settingsStore.provinces };
    const { data } = await this.clientRequests.directBody<{ data: { name: string }[] }>({
      method: 'get',
      url: `${settingsStore.apiBaseUrl}/extras/restaurant/summary/state`,
    });
    return data.map((state) => new StateSummary({ ...state, displayName: names[state.name] }));
  }

  async getCities(state: string): Promise<unknown> {
    const url = apiPath`${settingsStore.apiBaseUrl}/extras/restaurant/summary/state/cities/${state}`;
    const [cities] = await this.clientRequests.directBody<unknown[]>({ method: 'get', url });
    return cities;
  }

  /** A city's page with its stores; null when it lists none. The path comes from the page's address and must not climb. */
  async getCityInfo(path: string): Promise<{ restaurants: Restaurant[] } | null> {
    if (/(\.|%2e){2}/i.test(path)) throw new Error(`Not the path of a city: ${path}`);
    return this.clientRequests.directModel({
      method: 'get',
      url: `${settingsStore.apiBaseUrl}${path}`,
      cache: { ttl: 600, transformer: 'locationExtra' },
    });
  }

  getCMSDefaultTips(): Promise<TippingOptions> {
    return this.tips('/tipping-options/default');
  }

  getCMSVendorTips(vendor: number | string): Promise<TippingOptions> {
    return this.tips(apiPath`/${vendor}/tipping-options`);
  }

  private contentByRef(type: string, ref: string): Promise<CmsContent> {
    const cache = { ttl: 600, transformer: 'cmsData' };
    return this.clientRequests.directModel({ method: 'get', url: contentUrl(type, apiPath`/ref/${ref}`), cache });
  }

  private tips(path: string): Promise<TippingOptions> {
    return this.clientRequests.directModel({
      method: 'get',
      url: settingsStore.apiBaseUrl + path,
      cache: { ttl: 600 },
    });
  }
}

/** The brand's content types begin with its name, as in "TarvosContentPage". */
function contentUrl(type: string, path: string): string {
  return apiPath`${settingsStore.apiBaseUrl}/content/type/${settingsStore.quorvaCMSClient}${type}${path}`;
}
