import { TestBed } from '@angular/core/testing';
import { ModalController } from '@ionic/angular/modal-controller';
import { provideTranslateService } from '@ngx-translate/core';
import { AppStateActions } from '../state/actions/app-state-actions';
import { LocalAppStateSelectors } from '../state/local-app-state-selectors';
import { CustomUtilService } from './custom-util-service';

describe('CustomUtilService', () => {
  let adminOptions: object[];
  let service: CustomUtilService;

  beforeEach(() => {
    adminOptions = [];
    const provide = (token: unknown, useValue: unknown) => ({ provide: token, useValue });
    TestBed.configureTestingModule({
      providers: [
        provideTranslateService({ lang: 'en' }),
        provide(AppStateActions, {}),
        provide(LocalAppStateSelectors, {
          // A getter, so that a list assigned to `adminOptions` later in a test is what the
          // service reads.
          get snapshot() {
            return { adminOptions };
          },
        }),
        provide(ModalController, {}),
      ],
    });
    service = TestBed.inject(CustomUtilService);
  });

  // Several texts of one field are joined by commas without a full stop, while a single one gets
  // exactly one. `num: 900` adds nothing, and `{ num: 1 }` alone falls back to the general
  // message.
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
    // The leading space checks that names are trimmed before they are compared.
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
