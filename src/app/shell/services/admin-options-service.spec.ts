/*
 * Runs the options service against a stubbed ApiHelper and a real app store. Each case gives one
 * answer of the content service, calls loadOptions and then reads the state snapshot for the
 * hidden store references and the number of options.
 */
import { TestBed } from '@angular/core/testing';
import { of, throwError } from 'rxjs';
import { ApiHelper } from '../../api/request/api-helper';
import { LocalAppStateSelectors } from '../../core/state/local-app-state-selectors';
import { provideAppStore } from '../../core/state/store/provide-app-store';
import { CustomOptionsApiService } from './admin-options-service';

describe('CustomOptionsApiService', () => {
  const hidden = (value: string) => ({ content: [{ name: 'HiddenLocationsExrefList', value, secret: 'x' }] });

  // A blank value still counts as one option but hides nothing. The empty list and the failed
  // request both make getOptions reject, and loadOptions turns that into an empty list.
  it.each([
    { answer: of(hidden('112, 305')), references: ['112', '305'], options: 1 },
    { answer: of(hidden('')), references: [], options: 1 },
    { answer: of({ content: [] }), references: [], options: 0 },
    { answer: throwError(() => new Error('offline')), references: [], options: 0 },
  ])('leaves $references hidden and $options options in the state', async ({ answer, references, options }) => {
    TestBed.configureTestingModule({
      providers: [provideAppStore(), { provide: ApiHelper, useValue: { quorvaRequest: () => answer } }],
    });
    await TestBed.inject(CustomOptionsApiService).loadOptions();
    const state = TestBed.inject(LocalAppStateSelectors).snapshot;
    expect(state.hiddenFavLocationExrefList).toEqual(references);
    expect(state.adminOptions).toHaveLength(options);
  });
});
