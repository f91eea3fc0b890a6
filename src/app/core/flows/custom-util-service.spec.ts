import { TestBed } from '@angular/core/testing';
import { ModalController } from '@ionic/angular/modal-controller';
import { provideTranslateService } from '@ngx-translate/core';
import type { Order } from '../models/order';
import { AppStateActions } from '../state/actions/app-state-actions';
import { AppStateSelectors } from '../state/app-state-selectors';
import { LocalAppStateSelectors } from '../state/local-app-state-selectors';
import { CustomUtilService } from './custom-util-service';

describe('CustomUtilService', () => {
  const order = { id: 'o1' } as unknown as Order;
  let steps: string[];
  let answer: boolean;
  let basket: object | null;
  let adminOptions: object[];
  let service: CustomUtilService;

  beforeEach(() => {
    steps = [];
    answer = true;
    basket = { products: [{ id: 1 }] };
    adminOptions = [];
    const step = (name: string, result?: () => unknown) => async () => (steps.push(name), result?.());
    const actions = {
      ask: step('ask', () => answer),
      modifyRecentOrder: step('modify', () =>
        steps.includes('refuse') ? Promise.reject(new Error('too late')) : null,
      ),
      refreshBasket: step('refresh'),
    };
    const provide = (token: unknown, useValue: unknown) => ({ provide: token, useValue });
    TestBed.configureTestingModule({
      providers: [
        provideTranslateService({ lang: 'en' }),
        provide(AppStateActions, actions),
        provide(AppStateSelectors, {
          get snapshot() {
            return { basket };
          },
        }),
        provide(LocalAppStateSelectors, {
          get snapshot() {
            return { adminOptions };
          },
        }),
        provide(ModalController, { dismiss: () => Promise.reject(new Error('no modal')) }),
      ],
    });
    service = TestBed.inject(CustomUtilService);
  });

  it('asks before an order replaces a filled bag, and not for an empty one', async () => {
    expect(await service.modifyOrder(order)).toBe(true);
    expect(steps.splice(0)).toEqual(['ask', 'modify', 'refresh']);

    answer = false;
    expect(await service.modifyOrder(order)).toBe(false);
    expect(steps.splice(0)).toEqual(['ask']);

    basket = { products: [] };
    expect(await service.modifyOrder(order)).toBe(true);
    expect(steps.splice(0)).toEqual(['modify', 'refresh']);

    steps.push('refuse');
    await expect(service.modifyOrder(order)).rejects.toThrow('too late');
  });

  it.each([
    [{ errors: { email: ['is invalid', 'is taken'], base: 'Try again' } }, 'is invalid, is taken Try again. '],
    [{ error: { errors: { phone: ['is too short'] } } }, 'is too short. '],
    [{ num: 900, message: 'Not found.' }, 'Not found. '],
    [{ message: 'Refused', error: 'Wrong password' }, 'Wrong password'],
    ['Closed', 'Closed'],
    [{}, ''],
    [{ num: 1 }, 'Something went wrong'],
    [undefined, 'Something went wrong'],
  ])('names what was refused in %j', (failure, text) => {
    expect(service.extractErrorMessage(failure)).toBe(text);
  });

  it('runs the campaign from its first moment to before its last', async () => {
    expect(await service.getCampaignDates()).toBeNull();
    const [start, end] = ['2024-05-01T00:00:00Z', '2024-05-08T00:00:00Z'];
    adminOptions = [
      { name: ' start_campaign', value: start },
      { name: 'end_campaign', value: end },
    ];
    expect(await service.getCampaignDates()).toEqual({ campStartDate: start, campEndDate: end });
    vi.useFakeTimers({ now: Date.parse(start) });
    expect(service.isCampaignActive(start, end)).toBe(true);
    vi.setSystemTime(Date.parse(end));
    expect(service.isCampaignActive(start, end)).toBe(false);
    vi.useRealTimers();
  });
});
