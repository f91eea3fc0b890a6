/*
 * Draws the points store's card with a reward that costs 100 points and stubbed services. The
 * tests check when the button unlocks, and that a purchase needs a yes, happens once and tells its
 * failure.
 */
import { TestBed } from '@angular/core/testing';
import { TranslateService } from '@ngx-translate/core';
import { PunchhCatalogRedeemable } from '../../core/models/loyalty/punchh-catalog-redeemable';
import { AppStateActions } from '../../core/state/actions/app-state-actions';
import { DialogOpener } from '../../ui/dialog/dialog-opener';
import { PunchhService } from '../punchh/punchh-service';
import { CustomPurchasableRewardCardComponent } from './custom-purchasable-reward-card-component';

const ask = vi.fn();
const purchaseReward = vi.fn();
const openAlertModalWith = vi.fn();

/**
 * Resets the mocks and the testing module itself, so that each call starts afresh. The inputs are
 * set before the first `detectChanges`, because the template reads them there.
 */
function draw(loyaltyPoints: number) {
  vi.resetAllMocks();
  TestBed.resetTestingModule().configureTestingModule({
    providers: [
      { provide: DialogOpener, useValue: {} },
      { provide: AppStateActions, useValue: { ask, purchaseReward, openAlertModalWith } },
      { provide: TranslateService, useValue: { instant: (key: string) => key } },
      { provide: PunchhService, useValue: { getRewardImage: () => '' } },
    ],
  });
  const fixture = TestBed.createComponent(CustomPurchasableRewardCardComponent);
  fixture.componentRef.setInput('reward', new PunchhCatalogRedeemable({ points_required_to_redeem: 100 }));
  fixture.componentRef.setInput('loyaltyPoints', loyaltyPoints);
  fixture.detectChanges();
  const button: HTMLButtonElement = fixture.nativeElement.querySelector('button');
  return { card: fixture.componentInstance, button };
}

it.each([
  [100, 'View Details', false],
  [60, '40 Points Away', true],
])('with %i of 100 points says "%s"', (points, text, locked) => {
  const { button } = draw(points);
  expect([button.textContent!.trim(), button.disabled]).toEqual([text, locked]);
});

it('buys only after a yes, once however often the guest presses, and tells the first of its refusals', async () => {
  const { card, button } = draw(100);
  // No to the first question, yes to all later ones.
  ask.mockResolvedValueOnce(false).mockResolvedValue(true);
  await card.redeemRewardDollarsInStore();
  expect(purchaseReward).not.toHaveBeenCalled();
  let refuse!: (failure: unknown) => void;
  // The purchase stays open until `refuse` is called, so that the second press can't pass as a new
  // attempt after the first has ended.
  purchaseReward.mockReturnValueOnce(new Promise((_, reject) => (refuse = reject)));
  // Both presses come before either question is answered and both get a yes. Just the check after
  // the question keeps the second from buying.
  button.click();
  button.click();
  await vi.waitFor(() => expect(purchaseReward).toHaveBeenCalledOnce());
  refuse({ error: ['Sold out', 'No'] });
  await vi.waitFor(() => expect(openAlertModalWith).toHaveBeenCalledOnce());
  // This attempt gets as far as buying only if the refusal before it has cleared `isBuying`. A
  // plain `Error` has no `error` list, hence the general text.
  purchaseReward.mockRejectedValueOnce(new Error('broken'));
  await card.redeemRewardDollarsInStore();
  expect(openAlertModalWith.mock.calls.map(([, text]) => text)).toEqual([
    'Sold out',
    'Sorry we were unable to process this request, please try again later.',
  ]);
});
