/*
 * Runs a request for directions to its two ends: a sheet of navigation apps, or one map page
 * handed to the native shell. The helper clears the browser spy, sets up the platform and calls
 * the service once, while each test decides beforehand whether the sheet can be created.
 */
import { TestBed } from '@angular/core/testing';
import { ActionSheetController } from '@ionic/angular/action-sheet-controller';
import { Platform } from '@ionic/angular/platform';
import { NativeShellService } from '../core/flows/native-shell-service';
import { Restaurant } from '../core/models/stores/restaurant';
import { settingsStore } from '../core/settings/settings-store';
import { LocationService } from './location-service';

const store = new Restaurant({ latitude: 40.1, longitude: -82.9 });
const launchBrowser = vi.fn();
const create = vi.fn();

function directions(isPhone: boolean): Promise<void> {
  launchBrowser.mockClear();
  // One flag stands for app and iPhone alike, since the platform stub gives the same answer to
  // 'hybrid' and to 'ios'.
  Object.assign(settingsStore, { isMobileApp: isPhone, loggerLevels: [] });
  TestBed.configureTestingModule({
    providers: [
      { provide: NativeShellService, useValue: { launchBrowser } },
      { provide: ActionSheetController, useValue: { create } },
      { provide: Platform, useValue: { is: () => isPhone } },
    ],
  });
  return TestBed.inject(LocationService).directionsClick(store);
}

it('lets a guest with an iPhone choose among its navigation apps', async () => {
  create.mockResolvedValue({ present: async () => undefined });
  await directions(true);
  const names = create.mock.calls[0][0].buttons.map(({ text }: { text: string }) => text);
  expect(names).toEqual(['Apple Maps', 'Google Maps', 'Waze']);
  expect(launchBrowser).not.toHaveBeenCalled();
});

it.each([
  ['on the web', false],
  ['in a phone app that can open none', true],
])('shows the way on a map %s', async (_where, isPhone) => {
  // In the phone case this failure is caught by the service; on the web the sheet is not even
  // asked for.
  create.mockRejectedValue(new Error('none'));
  await directions(isPhone);
  expect(launchBrowser).toHaveBeenCalledExactlyOnceWith(expect.stringContaining('destination=40.1,-82.9'));
});
