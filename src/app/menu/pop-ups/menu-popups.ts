import { Injectable, Injector, inject } from '@angular/core';
import { firstValueFrom } from 'rxjs';
import { tabStorage } from '../../core/util/browser-storage';
import { LoggerService } from '../../core/util/logger-service';
import { dialogScript } from '../../ui/dialog/dialog-script';
import type { ContentModalPopup } from './content-modal-popup';
import { ContentModalPopupApiService } from './content-modal-popup-api-service';

/** Both menu pages share the mark: a tab shows one promotion at most. */
const SHOWN = 'WasModalOpen';

/** Shows the promotion that fits the guest over a menu page. */
@Injectable({ providedIn: 'root' })
export class MenuPopups {
  private readonly contentModalPopupApiService = inject(ContentModalPopupApiService);
  private readonly injector = inject(Injector);
  private readonly logger = inject(LoggerService).for('MenuPopups');

  private isOpen = false;

  /** Resolves when the promotion begins to close, or at once when there is none; never fails. */
  async getModalPopup(signedIn: boolean, stillThere: () => boolean): Promise<void> {
    if (tabStorage.get(SHOWN)) return;
    try {
      const popups = await firstValueFrom(this.contentModalPopupApiService.getActiveModalPopups());
      const popup = getPreferredPopupByUserType(popups, signedIn);
      if (popup && stillThere()) await this.openPopupModal(popup);
    } catch (failure) {
      this.logger.error('error - ', failure);
    }
  }

  async openPopupModal(popup: ContentModalPopup): Promise<void> {
    if (this.isOpen || tabStorage.get(SHOWN)) return;
    this.isOpen = true;
    try {
      const script = await dialogScript(import('../menu-dialogs'));
      if (!script) return;
      await this.injector.get(script.MenuDialogs).showPromotion(popup);
      tabStorage.set(SHOWN, 'true');
    } finally {
      this.isOpen = false;
    }
  }
}

/** The first promotion for guests like this one, else the first for everybody. */
export function getPreferredPopupByUserType(
  popups: ContentModalPopup[],
  signedIn: boolean,
): ContentModalPopup | undefined {
  const wanted = signedIn ? 'authenticated' : 'non-authenticated';
  return popups.find((popup) => getNormalizedUserType(popup) === wanted) ?? popups.find(isFallbackUserType);
}

function getNormalizedUserType({ userType }: ContentModalPopup): string {
  return (userType ?? '').toLowerCase().trim();
}

function isFallbackUserType(popup: ContentModalPopup): boolean {
  return ['all', 'any', ''].includes(getNormalizedUserType(popup));
}
