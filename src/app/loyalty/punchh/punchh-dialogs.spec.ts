import { TestBed } from '@angular/core/testing';
import { ModalController } from '@ionic/angular/modal-controller';
import type { PurchasableReward } from '../../core/models/purchasable-reward';
import { AppStateSelectors } from '../../core/state/app-state-selectors';
import { PunchhRewardDetailsComponent } from './punchh-reward-details-component';
import { PunchhScanModalComponent } from './punchh-scan-modal-component';

const dismiss = vi.fn().mockResolvedValue(true);

beforeEach(() => {
  dismiss.mockClear();
  const snapshot = { loyaltyPoints: { currentPoints: 320 } };
  TestBed.configureTestingModule({
    providers: [
      { provide: ModalController, useValue: { dismiss } },
      { provide: AppStateSelectors, useValue: { snapshot } },
    ],
  });
});

it('answers true only to a guest who redeems, and knows the points still missing', async () => {
  const { componentInstance: details } = TestBed.createComponent(PunchhRewardDetailsComponent);
  expect(details.getPointsTil({ getPrice: () => 500 } as PurchasableReward)).toBe(180);
  await details.redeemReward();
  window.dispatchEvent(new PopStateEvent('popstate'));
  expect(dismiss.mock.calls).toEqual([[true], [undefined]]);
});

it('stops the scanner with the code, and tells why it can not start', async () => {
  const scan = TestBed.createComponent(PunchhScanModalComponent);
  scan.detectChanges();
  await scan.whenStable();
  expect(dismiss.mock.lastCall![0]).toMatch(/^ERROR: ./);

  const stop = vi.fn();
  scan.componentInstance.webScanner = { start: async () => undefined, stop };
  await scan.componentInstance.onValueChanges({ codeResult: { code: '1234567890123' } });
  expect(stop).toHaveBeenCalled();
  expect(dismiss).toHaveBeenLastCalledWith('1234567890123');
});
