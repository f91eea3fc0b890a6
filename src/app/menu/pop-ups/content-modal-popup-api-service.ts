/*
 * Fetches the list of pop-ups, drops those that are inactive or outside their campaign, and turns
 * the rest into ContentModalPopup models. Filtering comes first and works on the plain items of
 * the answer; only what passes is renamed and constructed. A failure is logged and passed on as an
 * error with a general message, so subscribers have to handle it.
 */
import { Injectable, inject } from '@angular/core';
import { type Observable, catchError, map, throwError } from 'rxjs';
import { ApiHelper } from '../../api/request/api-helper';
import { settingsStore } from '../../core/settings/settings-store';
import { LoggerService } from '../../core/util/logger-service';
import { ContentModalPopup } from './content-modal-popup';

/** The content system has shorter names for the first button. */
type PopupItem = ContentModalPopup & { cta?: string; ctaLabel?: string };

/** Reads the promotional pop-ups of the content system. */
@Injectable({ providedIn: 'root' })
export class ContentModalPopupApiService {
  private readonly apiHelper = inject(ApiHelper);
  private readonly logger = inject(LoggerService).for('ContentModalPopupApiService');

  /** The pop-ups whose campaign runs now, in the order of the content system. */
  getActiveModalPopups(): Observable<ContentModalPopup[]> {
    // Taken once per call, not per subscription, so one moment decides for the whole list.
    const now = Date.now();
    const url = `${settingsStore.apiBaseUrl}/content/type/TarvosContentModalPopup/list`;
    // A null answer or one without content gives an empty list, not an error.
    return this.apiHelper.quorvaRequest<{ content?: PopupItem[] } | null>({ method: 'get', url }).pipe(
      map((answer) => (answer?.content ?? []).filter((item) => runsAt(item, now)).map((item) => popupOf(item))),
      catchError((failure: unknown) => {
        this.logger.error('error - ', failure);
        return throwError(() => new Error('An error occurred fetching modal popup content. Please try again later.'));
      }),
    );
  }
}

function runsAt({ isActive, startCampaign, endCampaign }: ContentModalPopup, now: number): boolean {
  // The start is inclusive and the end exclusive: with 1000 and 2000, an item runs at 1000 and at
  // 1999 but no longer at 2000. A missing date, or 0, rules the item out.
  return !!isActive && !!startCampaign && !!endCampaign && startCampaign <= now && now < endCampaign;
}

function popupOf({ cta, ctaLabel, ...item }: PopupItem): ContentModalPopup {
  // The renamed fields come after the spread, so they replace any primaryCta or primaryCtaLabel of
  // the item, even with undefined when the short names are absent.
  return new ContentModalPopup({ ...item, primaryCta: cta, primaryCtaLabel: ctaLabel });
}
