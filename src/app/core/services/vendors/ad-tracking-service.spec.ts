/*
 * Runs the permission request on the plugin's browser half with a fake logger in place of the real
 * one.
 */
import { TestBed } from '@angular/core/testing';
import { LoggerService } from '../../util/logger-service';
import { AdTrackingService } from './ad-tracking-service';

it('takes a browser, which has no advertising id, for a guest who said no', async () => {
  const logger = { log: vi.fn(), error: vi.fn() };
  TestBed.configureTestingModule({ providers: [{ provide: LoggerService, useValue: { for: () => logger } }] });
  await TestBed.inject(AdTrackingService).requestTrackingPermission();
  // A thrown failure would be logged as an error too, so the exact list also shows that none
  // occurred.
  expect(logger.error.mock.calls).toEqual([['Ads tracking not allowed by user.']]);
});
