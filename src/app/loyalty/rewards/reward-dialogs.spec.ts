/*
 * Runs both reward dialogs with the real `RewardCodeService` and slides, while purchase,
 * brightness, scan page and navigation are stubbed. The tests follow a reward from the press to
 * its code on the second slide or to the scan page, and count purchases and brightness resets on
 * the way.
 */
import { EventEmitter } from '@angular/core';
import { TestBed } from '@angular/core/testing';
import { Router, provideRouter } from '@angular/router';
import { provideTranslateService } from '@ngx-translate/core';
import { PunchhRedemption } from '../../core/models/loyalty/punchh-redemption';
import { PunchhReward } from '../../core/models/loyalty/punchh-reward';
import type { WalletReward } from '../../core/models/loyalty/wallet-reward';
import { AppStateActions } from '../../core/state/actions/app-state-actions';
import { AppStateSelectors } from '../../core/state/app-state-selectors';
import { PunchhService } from '../punchh/punchh-service';
import { QrScanBrightness } from '../scan-to-pay/code/qr-scan-brightness';
import { ScanPageService } from '../scan-to-pay/scan-page-service';
import { CustomRewardDetailsComponent } from './custom-reward-details-component';
import { CustomRewardRedemptionModalComponent } from './custom-reward-redemption-modal-component';

const brownie = () => new PunchhReward({ reward_id: 77, name: 'Free Brownie' });
/**
 * Has a tracking code, which serves as its barcode, so the dialogs show it without redeeming
 * again.
 */
const redeemed = () => new PunchhRedemption({ redemption_tracking_code: '123', redeemable_id: 55 });

describe('A reward at the till', () => {
  const purchaseReward = vi.fn();
  const openAlertModalWith = vi.fn();
  const boost = vi.fn();
  const restore = vi.fn();
  const scanPage = { showNewScanPage: vi.fn(), cleanup: vi.fn() };
  // The component reads this same object whenever it needs the wallet, so a test can change the
  // wallet between two dialogs.
  const snapshot: { walletRewards?: WalletReward[] } = {};
  let navigate: ReturnType<typeof vi.spyOn>;

  beforeEach(() => {
    // Takes away the answers as well as the calls, so the usual ones are set again below. By
    // default the scan page isn't available and the reward's own code is shown.
    vi.resetAllMocks();
    purchaseReward.mockResolvedValue(redeemed());
    boost.mockResolvedValue(true);
    restore.mockResolvedValue(undefined);
    scanPage.showNewScanPage.mockResolvedValue(false);
    TestBed.configureTestingModule({
      providers: [
        provideRouter([]),
        provideTranslateService(),
        { provide: AppStateActions, useValue: { purchaseReward, openAlertModalWith } },
        { provide: AppStateSelectors, useValue: { snapshot } },
        { provide: PunchhService, useValue: { getRewardImage: () => '/blank.png' } },
        { provide: QrScanBrightness, useValue: { boost, restore } },
        { provide: ScanPageService, useValue: scanPage },
      ],
    });
    // The router has no routes here, so a real navigation would find no match.
    navigate = vi.spyOn(TestBed.inject(Router), 'navigate').mockResolvedValue(true);
  });

  // The data has to be set before `detectChanges`, since `ngOnInit` copies the reward from it
  // once.
  const details = (reward: WalletReward, updateReward = new EventEmitter<void>()) => {
    const fixture = TestBed.createComponent(CustomRewardDetailsComponent);
    fixture.componentRef.setInput('data', { reward, updateReward });
    fixture.detectChanges();
    return fixture;
  };
  const bought = (reward: WalletReward) => {
    const fixture = TestBed.createComponent(CustomRewardRedemptionModalComponent);
    fixture.componentRef.setInput('reward', reward);
    fixture.detectChanges();
    return fixture;
  };

  it('is redeemed once, shows its code in full light, and tells the wallet', async () => {
    const updateReward = new EventEmitter<void>();
    const told = vi.fn();
    updateReward.subscribe(told);
    const fixture = details(brownie(), updateReward);
    const { componentInstance: dialog } = fixture;
    // The barcode check in `redeemReward` couldn't stop the second call alone: the reward is
    // replaced only after the purchase has answered.
    await Promise.all([dialog.applyReward(), dialog.applyReward()]);
    expect(purchaseReward).toHaveBeenCalledTimes(1);
    // The id of the held reward travels as the `redeemable_id` of what is purchased, and comes out
    // as a string.
    expect(purchaseReward.mock.lastCall![0].getPurchaseId()).toBe('77');
    expect(told).toHaveBeenCalledTimes(1);
    expect(dialog.reward!.getBarcode()).toBe('123');
    expect(await dialog.carousel!.getActiveIndex()).toBe(1);
    // Closing and destroying both ask for the old brightness. The first clears
    // `qrBrightnessValue`, so the second does nothing.
    await dialog.dismissModal();
    fixture.destroy();
    expect(restore).toHaveBeenCalledTimes(1);
  });

  it('leaves no bright screen behind when the guest closes before it is bright', async () => {
    let brighten!: (done: boolean) => void;
    boost.mockReturnValue(new Promise((resolve) => (brighten = resolve)));
    const fixture = details(redeemed());
    const moving = fixture.componentInstance.slideNext();
    // The dialog has to go while `boost` is still open. At that moment `qrBrightnessValue` is
    // false, so `ngOnDestroy` restores nothing; `slideNext` must do it once the late `true`
    // arrives.
    await vi.waitFor(() => expect(boost).toHaveBeenCalled());
    fixture.destroy();
    brighten(true);
    await moving;
    expect(restore).toHaveBeenCalledTimes(1);
  });

  it('says why it was refused, and can be tried again', async () => {
    const refusal = { error: ['Used already.', 'More'] };
    // The first refusal has a list, whose first entry is shown. The second has a plain string,
    // which isn't taken, so the general text appears.
    purchaseReward.mockRejectedValueOnce(refusal).mockRejectedValueOnce({ error: 'x' });
    const { componentInstance: dialog } = details(brownie());
    await dialog.redeemReward();
    await dialog.redeemReward();
    expect(openAlertModalWith.mock.calls.map(([title, text]) => [title, text])).toEqual([
      ['Oops', 'Used already.'],
      ['Oops', 'Sorry we were unable to process this request, please try again later.'],
    ]);
    // Still the held reward, without a barcode; that is why the second try reached the service at
    // all.
    expect(dialog.reward).toBeInstanceOf(PunchhReward);
  });

  it('goes to the scan page with a held reward, and by its own code with one that the page does not know', async () => {
    scanPage.showNewScanPage.mockResolvedValue(true);
    // The wallet's reward 90 comes from redeemable 55, the same as the redemption's. By that link
    // the scan page can know the redemption, so it is sent there with 55, while the brownie goes
    // by its own reward id, 77.
    snapshot.walletRewards = [new PunchhReward({ reward_id: 90, redemption_details: { redeemable_id: 55 } })];
    await details(brownie()).componentInstance.applyReward();
    await details(redeemed()).componentInstance.applyReward();
    expect(navigate.mock.calls.map(([, extras]: any[]) => extras.queryParams)).toEqual([
      { punchhRewardId: 77 },
      { punchhRedeemableId: 55 },
    ]);
    // Without its source in the wallet the redemption has to go by its own code, although the scan
    // page is available. The dialog for a bought reward doesn't ask for the scan page in any case.
    snapshot.walletRewards = [];
    for (const { componentInstance: dialog } of [details(redeemed()), bought(redeemed())]) {
      await dialog.applyReward();
      expect(await dialog.carousel!.getActiveIndex()).toBe(1);
    }
    // Still the two navigations from above, and no purchase, since each redemption brought its
    // barcode along and the brownie was left to the scan page.
    expect(navigate).toHaveBeenCalledTimes(2);
    expect(purchaseReward).not.toHaveBeenCalled();
  });
});
