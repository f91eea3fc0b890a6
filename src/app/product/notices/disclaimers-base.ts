import { ChangeDetectorRef, Directive, type OnDestroy, type OnInit, inject } from '@angular/core';
import { EMPTY, Subscription, catchError, distinctUntilChanged, from, map, switchMap } from 'rxjs';
import { OloOrderingService } from '../../api/clients/olo-ordering-service';
import type { Disclaimer } from '../../core/models/menu/disclaimer';
import type { DisclaimerList } from '../../core/models/menu/disclaimer-list';
import { settingsStore } from '../../core/settings/settings-store';
import { AppStateSelectors } from '../../core/state/app-state-selectors';

/** A word of the notices that becomes a link. */
export interface LinkReplacement {
  token: string;
  replacementValue: string;
  /** Text of the link; by default the token. */
  altText?: string;
}

/** The legal notes of the selected store, or else those of the chain-wide menu, as markup to show. */
@Directive()
export abstract class DisclaimersBase implements OnInit, OnDestroy {
  private readonly appStateSelectors = inject(AppStateSelectors);
  private readonly oloOrderingService = inject(OloOrderingService);
  private readonly cd = inject(ChangeDetectorRef);

  disclaimer?: DisclaimerList;
  disclaimerLinkReplacements: LinkReplacement[] = [];
  protected readonly subscriptions = new Subscription();

  ngOnInit(): void {
    const lists = this.appStateSelectors.selectedLocation.pipe(
      map((store) => store?.id),
      distinctUntilChanged(),
      switchMap((id) => from(this.load(id)).pipe(catchError(() => EMPTY))), // the notes on show stay
    );
    this.subscriptions.add(
      lists.subscribe((list) => {
        if (!list) return;
        this.disclaimer = list;
        this.goThruDisclaimers();
      }),
    );
  }

  ngOnDestroy(): void {
    this.subscriptions.unsubscribe();
  }

  /** Puts icons in place of the codes in the texts, and links in place of their tokens. */
  goThruDisclaimers(): void {
    for (const notice of this.disclaimer?.disclaimers ?? []) {
      const icon = this.getImageTag(notice);
      let text = notice.disclaimer ?? '';
      if (notice.code && icon) text = text.replace(patternOf(notice.code), () => icon);
      for (const { token, replacementValue, altText } of this.disclaimerLinkReplacements)
        text = this.replaceLink(text, token, replacementValue, altText);
      notice.disclaimer = text;
    }
    this.cd.markForCheck();
  }

  replaceLink(text: string, token: string, target: string, label?: string | null): string {
    const window = settingsStore.isMobileApp ? '_system' : '_blank';
    const link = `<a href="${escaped(target)}" target="${window}">${escaped(label ?? token)}</a>`;
    return text.includes(link) ? text : text.replace(token, () => link);
  }

  /** Empty for a notice without an icon, whose code then stays a text. */
  getImageTag({ images }: Disclaimer): string {
    const image = images.find(({ groupname }) => groupname === 'desktop-disclaimer');
    if (!image?.url) return '';
    return `<img class="disclaimer-icon" src="${escaped(image.url)}" alt="${escaped(image.description ?? '')}">`;
  }

  /** Null when neither has notes and there is no chain-wide menu to ask. */
  private async load(storeId: number | null | undefined): Promise<DisclaimerList | null> {
    const { globalMenuId } = settingsStore;
    const id = storeId ?? globalMenuId;
    if (id == null) return null;
    const own = await this.oloOrderingService.disclaimers(id);
    if (own.disclaimers.length) return own;
    return globalMenuId ? this.oloOrderingService.disclaimers(globalMenuId) : null;
  }
}

/** Codes are patterns. One such as "*" is none, and means itself. */
function patternOf(code: string): RegExp {
  try {
    return new RegExp(code, 'g');
  } catch {
    return new RegExp(code.replace(/[.*+?^${}()|[\]\\]/g, '\\$&'), 'g');
  }
}

/** Texts from outside stay inside their attribute. */
function escaped(text: string): string {
  return text.replace(/[&<>"]/g, (sign) => `&#${sign.charCodeAt(0)};`);
}
