/*
 * Runs the reward history page through several visits, with the state services replaced by mocks
 * and the template really rendered. One long test carries the state on from step to step: grouping
 * by month, a failed read, leaving the page and signing out. The steps depend on their order, as
 * later ones expect what earlier ones left on the page.
 */
import { TestBed } from '@angular/core/testing';
import { ActivatedRoute, Router } from '@angular/router';
import { provideTranslateService } from '@ngx-translate/core';
import { BehaviorSubject } from 'rxjs';
import { OrderService } from '../../core/flows/orders/order-service';
import { LoyaltyHistoryEvent } from '../../core/models/loyalty/loyalty-history-event';
import { SeoService } from '../../core/services/page/seo-service';
import { AppStateActions } from '../../core/state/actions/app-state-actions';
import { AppStateSelectors } from '../../core/state/app-state-selectors';
import { provideInterfaceKit } from '../../shell/start/interface-kit';
import { CustomRewardHistoryComponent } from './custom-reward-history-component';

it('lists what happened to the points by month, anew with each visit', async () => {
  // Holds a signed-in guest at first. A BehaviorSubject hands its current value to a new
  // subscriber at once, which the last step relies on.
  const authentication = new BehaviorSubject<object | null>({});
  const getLoyaltyHistory = vi.fn();
  const openAlertModalWith = vi.fn();
  TestBed.configureTestingModule({
    providers: [
      provideInterfaceKit(),
      provideTranslateService(),
      { provide: ActivatedRoute, useValue: {} },
      { provide: AppStateActions, useValue: { getLoyaltyHistory, openAlertModalWith } },
      { provide: AppStateSelectors, useValue: { authentication } },
      { provide: OrderService, useValue: {} },
      { provide: SeoService, useValue: { addSeoData: vi.fn() } },
    ],
  });
  const navigateByUrl = vi.spyOn(TestBed.inject(Router), 'navigateByUrl').mockResolvedValue(true);
  const fixture = TestBed.createComponent(CustomRewardHistoryComponent);
  const { componentInstance: page, nativeElement } = fixture;
  const shown = (selector: string) =>
    [...nativeElement.querySelectorAll(selector)].map((element: Element) =>
      element.textContent!.replace(/\s+/g, ' ').trim(),
    );
  // Noon keeps the dates well away from the edges of a day.
  const visit = async (...events: [date: string, value: string, type?: string][]) => {
    getLoyaltyHistory.mockResolvedValueOnce(
      events.map(
        ([date, event_value, event_type]) =>
          new LoyaltyHistoryEvent({ date: `${date}T12:00:00`, event_value, event_type, description: 'A treat' }),
      ),
    );
    page.ionViewWillEnter();
    // The page began to await this same promise earlier, so its history is already set when the
    // test goes on.
    await page.historyBusy;
    fixture.detectChanges();
  };

  await visit();
  expect(shown('h2')).toEqual(['No Offers Available']);
  await visit(['2025-03-02', '+120'], ['2025-02-24', '(100)', 'Redemption'], ['2024-02-03', 'Item', 'Redemption']);
  // February 2025 and February 2024 stay two groups, though their headings read alike.
  expect(shown('h2')).toEqual(['March', 'February', 'February']);
  // '(100)' is shown as a negative number with a label, while the redeemed 'Item' carries no
  // points and falls back to its description.
  expect(shown('li > span')).toEqual(['+120', '-100 Common.Labels.Points', 'A treat']);
  // The second March event comes after one from February, yet joins the March group already there:
  // two items in March, one in February. '+Item' shows no value, which leaves two texts for three
  // events.
  await visit(['2025-03-03', '+Item'], ['2025-02-24', '+5'], ['2025-03-02', '+120']);
  expect(page.history.map(({ name, items }) => [name, items.length])).toEqual([
    ['March 2025', 2],
    ['February 2025', 1],
  ]);
  expect(shown('li > span')).toEqual(['+120', '+5']);

  getLoyaltyHistory.mockRejectedValue({ message: 'Not now.' });
  page.ionViewWillEnter();
  await vi.waitFor(() => expect(openAlertModalWith.mock.lastCall).toContain('Not now.'));
  // A failed read tells the guest but leaves the two months from the previous visit in place.
  expect(page.history).toHaveLength(2);
  page.ionViewDidLeave();
  expect(page.history).toEqual([]); // the next visitor may be another guest
  // Signing out after the page was left must not navigate. Entering again does, because the new
  // subscription receives null immediately.
  authentication.next(null);
  expect(navigateByUrl).not.toHaveBeenCalled();
  page.ionViewWillEnter();
  expect(navigateByUrl).toHaveBeenCalledExactlyOnceWith('/');
});
