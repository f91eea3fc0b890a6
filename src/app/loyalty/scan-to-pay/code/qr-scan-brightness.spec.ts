/*
 * Tests the brightness boost against a simulated screen: the spies on `browserScreen` read and
 * write the shared `level`, so each test can see what light the guest is left with.
 */
import { TestBed } from '@angular/core/testing';
import { environment } from '../../../core/settings/environment';
import { QrScanBrightness } from './qr-scan-brightness';
import { browserScreen } from './screen-brightness-plugin';

let level: number | undefined;
let screen: QrScanBrightness;

beforeEach(() => {
  level = 0.4;
  environment.isMobileApp = true;
  vi.spyOn(browserScreen, 'getBrightness').mockImplementation(async () => ({ brightness: level }));
  vi.spyOn(browserScreen, 'setBrightness').mockImplementation(async ({ brightness }) => void (level = brightness));
  screen = TestBed.inject(QrScanBrightness);
});

afterEach(() => {
  // The environment object outlives a test, so the flag is put back by hand.
  environment.isMobileApp = false;
  vi.restoreAllMocks();
});

it('gives guests their own light back, also those who leave at once', async () => {
  // The second boost must do nothing: it would otherwise store 1 as the guest's own level.
  expect([await screen.boost(), await screen.boost()]).toEqual([true, false]);
  expect(level).toBe(1);
  await screen.restore();
  expect(level).toBe(0.4);

  // Not awaited on purpose: the restore queues behind the boost, so the level goes from 0.4 to 1
  // and back.
  void screen.boost();
  await screen.restore();
  expect(level).toBe(0.4);
});

it('leaves a screen alone that tells no level, and every browser', async () => {
  level = undefined;
  expect(await screen.boost()).toBe(false);
  level = 0.4;
  environment.isMobileApp = false;
  expect(await screen.boost()).toBe(false);
  await screen.restore();
  expect(browserScreen.setBrightness).not.toHaveBeenCalled();
});
