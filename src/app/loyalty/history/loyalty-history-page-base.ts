/*
 * Reads the loyalty history when the page is entered or refreshed and groups it by month for
 * subclasses to show. One subscription spans a visit: it follows the signed-in user, sends the
 * guest to the start page on sign-out, and also marks which visit a reply belongs to. Replies that
 * come after the page was left, or after a newer request, are dropped. Leaving ends the
 * subscription and clears the list.
 */
import { Directive, type OnDestroy, ViewChild, inject } from '@angular/core';
import { Router } from '@angular/router';
import { TranslateService } from '@ngx-translate/core';
import { Subscription } from 'rxjs';
import { NoticeService } from '../../core/flows/notice-service';
import { OrderService } from '../../core/flows/orders/order-service';
import type { LoyaltyHistoryEvent } from '../../core/models/loyalty/loyalty-history-event';
import type { User } from '../../core/models/guests/user';
import { AppStateActions } from '../../core/state/actions/app-state-actions';
import { AppStateSelectors } from '../../core/state/app-state-selectors';
import { failureMessage } from '../../core/util/failures';
import { LoggerService } from '../../core/util/logger-service';
import { SeoPageBase } from '../../ui/seo-page-base';

export interface HistoryMonth {
  /** "March 2025". */
  name: string;
  items: LoyaltyHistoryEvent[];
}

/** What has happened to a guest's points, by month. Each visit reads it anew. */
@Directive()
export abstract class LoyaltyHistoryPageBase extends SeoPageBase implements OnDestroy {
  protected readonly appStateActions = inject(AppStateActions);
  protected readonly appStateSelectors = inject(AppStateSelectors);
  protected readonly noticeService = inject(NoticeService);
  protected readonly translateService = inject(TranslateService);
  protected readonly orderService = inject(OrderService);
  protected readonly router = inject(Router);
  private readonly loggerService = inject(LoggerService).for('LoyaltyHistoryPageBase');

  @ViewChild('refresher') protected readonly refresher?: { complete(): unknown };

  history: HistoryMonth[] = [];
  historyBusy: Promise<unknown> | null = null;
  authentication: User | null = null;
  /**
   * Replaced on entry and closed on leaving, so its identity tells visits apart and its closed
   * flag tells whether the page is still shown.
   */
  private whileShown = new Subscription();

  override ionViewWillEnter(): void {
    super.ionViewWillEnter();
    // Closes the previous subscription in case the page is entered again without having been left;
    // otherwise two would be navigating.
    this.whileShown.unsubscribe();
    this.whileShown = this.appStateSelectors.authentication.subscribe((user) => {
      this.authentication = user ?? null;
      if (!user) void this.router.navigateByUrl('/');
    });
    void this.readHistory();
  }

  /** The next to come here may be another guest. */
  ionViewDidLeave(): void {
    this.whileShown.unsubscribe();
    this.history = [];
  }

  ngOnDestroy(): void {
    this.whileShown.unsubscribe();
  }

  /** Rejects when the history can't be read; what is shown stays. */
  async fetchLoyaltyHistory(): Promise<HistoryMonth[]> {
    // Remembered before the await, since whileShown may belong to a later visit once the reply is
    // in.
    const visit = this.whileShown;
    const request = this.appStateActions.getLoyaltyHistory();
    this.historyBusy = request;
    const events = await request;
    // The reply counts if the same visit is still going on and no newer request has started. With
    // two quick refreshes, the first reply is ignored even if it arrives last.
    if (visit === this.whileShown && !visit.closed && request === this.historyBusy) {
      this.history = this.byMonth(events ?? []);
    }
    return this.history;
  }

  /** Whether the page lists an event. */
  applyCustomEventFilters(_event: LoyaltyHistoryEvent): boolean {
    return true;
  }

  async doRefresh(): Promise<void> {
    // readHistory handles its own failure, so a history that can't be read doesn't keep the
    // refresher spinning.
    await Promise.all([this.orderService.doRefresh(), this.readHistory()]);
    this.refresher?.complete();
  }

  private async readHistory(): Promise<void> {
    try {
      await this.fetchLoyaltyHistory();
    } catch (failure) {
      this.loggerService.error('history not read', failure);
      // The failure is logged in any case, but the guest hears of it only while the page is shown
      // and someone is signed in.
      if (this.whileShown.closed || !this.authentication) return;
      this.noticeService.somethingWrong(failureMessage(failure));
    }
  }

  private byMonth(events: LoyaltyHistoryEvent[]): HistoryMonth[] {
    // A Map keeps the order of insertion, so months appear in the order of their first event and
    // are not sorted. Events from March, February and March again give March with two items, then
    // February with one.
    const months = new Map<string, HistoryMonth>();
    for (const event of events) {
      // The year is part of the key, which keeps the same month of different years apart. Events
      // without a date gather under an empty name.
      const name = event.date?.format('MMMM YYYY') ?? '';
      const month = months.get(name) ?? { name, items: [] };
      months.set(name, month);
      if (this.applyCustomEventFilters(event)) month.items.push(event);
    }
    return [...months.values()];
  }
}
