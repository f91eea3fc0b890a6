import { Injectable, inject } from '@angular/core';
import { firstValueFrom } from 'rxjs';
import { ApiHelper } from '../../api/request/api-helper';
import { AdminOption } from '../../core/models/screens/admin-option';
import { settingsStore } from '../../core/settings/settings-store';
import { LocalAppStateActions } from '../../core/state/local-app-state-actions';
import { LoggerService } from '../../core/util/logger-service';

/** The restaurant's switches and texts from the content service, read once a start. */
@Injectable({ providedIn: 'root' })
export class CustomOptionsApiService {
  private readonly apiHelper = inject(ApiHelper);
  private readonly localAppStateActions = inject(LocalAppStateActions);
  private readonly loggerService = inject(LoggerService).for('CustomOptionsApiService');

  /** Rejects when the options can't be read, and also when there are none. */
  async getOptions(): Promise<AdminOption[]> {
    const url = `${settingsStore.apiBaseUrl}/content/type/${settingsStore.quorvaCMSClient}Option/list`;
    try {
      const answer = await firstValueFrom(
        this.apiHelper.quorvaRequest<{ content?: AdminOption[] } | null>({ method: 'get', url }),
      );
      if (!Array.isArray(answer?.content) || !answer.content.length) throw new Error('Unexpected response format');
      return answer.content.map((option) => new AdminOption(option));
    } catch (failure) {
      this.loggerService.error('admin options not read', failure);
      throw new Error('An error occurred. Please try again later.', { cause: failure });
    }
  }

  /** Puts the options into the state. Without them the app behaves as if none were set. */
  async loadOptions(): Promise<void> {
    const options = await this.getOptions().catch((): AdminOption[] => []);
    this.localAppStateActions.setAdminOptions(options);
    const hiddenStores = options.find(({ name }) => name === 'HiddenLocationsExrefList')?.value;
    if (hiddenStores) this.localAppStateActions.setHiddenFavLocationExtrefList(storeReferences(hiddenStores));
  }
}

/** Whole references: "112, 305" must not hide store 12. */
function storeReferences(text: string): string[] {
  return text.split(/[\s,]+/).filter(Boolean);
}
