import { Injectable, inject } from '@angular/core';
import { AppStateSelectors } from '../../state/app-state-selectors';
import { deviceStorage } from '../../util/browser-storage';
import { LoggerService } from '../../util/logger-service';

interface StoredToken {
  token: string;
  signature: string;
}

/**
 * Remembers which push token the loyalty back end has for the signed-in guest, so that it is sent only when it changed. The
 * signature binds it to the guest: a record copied from another one counts as none.
 */
@Injectable({ providedIn: 'root' })
export class PushTokenStorageService {
  private readonly appStateSelectors = inject(AppStateSelectors);
  private readonly loggerService = inject(LoggerService).for('PushTokenStorageService');

  getUserId(): string | null {
    return this.appStateSelectors.snapshot.authentication?.userId ?? null;
  }

  getStorageKey(): string | null {
    const userId = this.getUserId();
    if (userId) return `qvpt-${userId}`;
    this.loggerService.warn('No userId found when accessing token storage');
    return null;
  }

  /** Never fails: a token that can't be kept is sent again next time. */
  async setToken(token: string): Promise<void> {
    const userId = this.getUserId();
    if (!userId) {
      this.loggerService.warn('No userId found when setting token');
      return;
    }
    try {
      const record: StoredToken = { token, signature: await this.generateHmac(token, userId) };
      deviceStorage.setJson(`qvpt-${userId}`, record);
    } catch (failure) {
      this.loggerService.error('Error setting token', failure);
    }
  }

  /** The token last sent for the signed-in guest, or null. Never fails. */
  async getToken(): Promise<string | null> {
    try {
      const key = this.getStorageKey();
      const record = key && deviceStorage.getJson<StoredToken>(key);
      if (!record) return null;
      const userId = this.getUserId();
      return userId && (await this.generateHmac(record.token, userId)) === record.signature ? record.token : null;
    } catch (failure) {
      this.loggerService.error('Error getting token', failure);
      return null;
    }
  }

  /** Forgets the token of the signed-in guest; to be called before a sign-out clears who that is. Never fails. */
  async removeToken(): Promise<void> {
    const key = this.getStorageKey();
    if (key) deviceStorage.remove(key);
  }

  /** Sends a new token and then remembers it. Rejects when sending fails, so that the next report tries again. */
  async updateTokenIfChanged(token: string, send: (token: string) => Promise<unknown>): Promise<void> {
    if (token === (await this.getToken())) {
      this.loggerService.log('Token unchanged, no action required');
      return;
    }
    await send(token);
    await this.setToken(token);
  }

  async generateHmac(token: string, userId: string): Promise<string> {
    const { sign } = await import('../../util/cipher');
    return sign(token, userId);
  }
}
