import { settingsStore } from '../../core/settings/settings-store';

/** Shows testers the bare failure behind a message. Never in production. */
export function showDiagnosis(before: string, failure: unknown, after = ''): void {
  if (!settingsStore.production) window.alert(before + JSON.stringify(failure) + after);
}
