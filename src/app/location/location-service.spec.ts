import { TestBed } from '@angular/core/testing';
import { Platform } from '@ionic/angular/platform';
import { NativeShellService } from '../core/flows/native-shell-service';
import { Restaurant } from '../core/models/stores/restaurant';
import { settingsStore } from '../core/settings/settings-store';
import { LocationService } from './location-service';

it.each([
  ['on the web', false],
  ['in a phone app without a navigation app', true],
])('shows the way on a map %s', async (_where, isPhone) => {
  Object.assign(settingsStore, { isMobileApp: isPhone, loggerLevels: [] });
  const launchBrowser = vi.fn();
  TestBed.configureTestingModule({
    providers: [
      { provide: NativeShellService, useValue: { launchBrowser } },
      { provide: Platform, useValue: { is: () => isPhone } },
    ],
  });
  const store = new Restaurant({ latitude: 40.1, longitude: -82.9 });
  await TestBed.inject(LocationService).directionsClick(store);
  expect(launchBrowser).toHaveBeenCalledExactlyOnceWith(expect.stringContaining('destination=40.1,-82.9'));
});
