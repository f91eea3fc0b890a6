/*
 * Checks what the two punchh dialogs answer when they close. The reward details run with a faked
 * ModalController, whose dismiss calls hold the answer; the scanner runs in a modal that is really
 * presented, and its answer is read from the dismissal.
 */
import { TestBed } from '@angular/core/testing';
import { provideRouter } from '@angular/router';
import { ModalController } from '@ionic/angular/modal-controller';
import type { PurchasableReward } from '../../core/models/loyalty/purchasable-reward';
import { AppStateSelectors } from '../../core/state/app-state-selectors';
import { provideInterfaceKit } from '../../shell/start/interface-kit';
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
  // A price of 500 less the 320 points of the snapshot leaves 180.
  expect(details.getPointsTil({ getPrice: () => 500 } as PurchasableReward)).toBe(180);
  await details.redeemReward();
  await details.dismissModal();
  expect(dismiss.mock.calls).toEqual([[true], [undefined]]);
});

describe('the barcode scanner', () => {
  const open = async () => {
    const modal = await TestBed.inject(ModalController).create({ component: PunchhScanModalComponent });
    // Asked for before presenting, since the scanner may close by itself as soon as it is shown.
    const closed = modal.onDidDismiss();
    await modal.present();
    return (await closed).data;
  };

  beforeEach(() => {
    // Ionic puts its overlays into this element.
    document.body.append(document.createElement('ion-app'));
    // The reset removes the faked controller of the outer setup, which could not present anything.
    TestBed.resetTestingModule().configureTestingModule({ providers: [provideRouter([]), provideInterfaceKit()] });
  });

  // The failure comes as the dialog's data, not as a rejection, so an opener has to tell it from a
  // code by its "ERROR: " prefix.
  it('tells why it can not start', async () => {
    expect(await open()).toMatch(/^ERROR: ./);
  });

  it('stops with the code', async () => {
    const stop = vi.fn();
    // Replaced on the prototype before the modal creates its component. A plain function is needed
    // to get the component as "this"; it plants a scanner and reports a code at once, without a
    // camera.
    vi.spyOn(PunchhScanModalComponent.prototype, 'ngAfterViewInit').mockImplementation(async function (this: any) {
      this.webScanner = { start: async () => undefined, stop };
      await this.onValueChanges({ codeResult: { code: '1234567890123' } });
    });
    expect(await open()).toBe('1234567890123');
    expect(stop).toHaveBeenCalled();
  });
});
