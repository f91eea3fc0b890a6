/*
 * Checks how the states of the location permission become a yes or a no, and when the way leads
 * through the system's settings. The browser's permission query is stubbed to hand out the states
 * queued in `permissions`, one for each check, so a list needs at least as many as its calls will
 * read.
 */
import { TestBed } from '@angular/core/testing';
import { Platform } from '@ionic/angular/platform';
import { provideTranslateService } from '@ngx-translate/core';
import { Subject } from 'rxjs';
import { AppStateActions } from '../state/actions/app-state-actions';
import { AppStateSelectors } from '../state/app-state-selectors';
import { NativeShellService } from './native-shell-service';

describe('NativeShellService: may the position be read?', () => {
  const resume = new Subject<void>();
  let permissions: string[];
  let agrees: boolean;
  let service: NativeShellService;

  beforeEach(() => {
    agrees = true;
    const query = async () => ({ state: permissions.shift() });
    vi.stubGlobal('navigator', { permissions: { query }, geolocation: {} });
    TestBed.configureTestingModule({
      providers: [
        provideTranslateService(),
        { provide: AppStateActions, useValue: { ask: async () => agrees } },
        { provide: AppStateSelectors, useValue: { snapshot: {} } },
        { provide: Platform, useValue: { is: () => false, resume } },
      ],
    });
    service = TestBed.inject(NativeShellService);
    // The resume comes from a timer because the service begins to wait for it only after this
    // promise has resolved; a plain Subject doesn't repeat an event to a late subscriber.
    vi.spyOn(service, 'openAppSettings').mockImplementation(async () => {
      setTimeout(() => resume.next());
      return true;
    });
  });
  afterEach(() => vi.unstubAllGlobals());

  it('yes when it was granted, now or in the settings', async () => {
    permissions = ['granted'];
    expect(await service.requestLocationPermission()).toBe(true);
    // The second state is read after the return from the settings.
    permissions = ['denied', 'granted'];
    expect(await service.requestLocationPermission(true)).toBe(true);
  });

  it('no when the guest refuses, or must not be asked', async () => {
    permissions = ['denied', 'denied', 'denied', 'prompt'];
    expect(await service.requestLocationPermission()).toBe(false);
    expect(await service.requestLocationPermission(true)).toBe(false);
    agrees = false;
    // The refused question ends the first call after "denied"; the second reads "prompt", which
    // `noPrompt` turns into a no.
    permissions = ['denied', 'prompt'];
    expect(await service.requestLocationPermission(true)).toBe(false);
    expect(await service.requestLocationPermission(true, true)).toBe(false);
  });
});
