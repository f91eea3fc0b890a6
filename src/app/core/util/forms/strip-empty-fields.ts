import { settingsStore } from '../../settings/settings-store';

/**
 * Takes what is null, missing or an empty record or list out of an analytics payload, in place. Trackers on the web need
 * `user_id` also when nobody is signed in.
 */
export function stripEmptyFields<T extends object>(payload: T | null | undefined): T {
  if (payload) strip(payload as Record<string, unknown>, settingsStore.isMobileApp ? [] : ['user_id']);
  return payload ?? ({} as T);
}

function strip(record: Record<string, unknown>, kept: string[]): void {
  for (const [name, value] of Object.entries(record)) {
    const holdsFields = typeof value === 'object' && value !== null;
    if (holdsFields ? !Object.keys(value).length : value == null && !kept.includes(name)) {
      Reflect.deleteProperty(record, name); // a frozen record stays as it is
    } else if (holdsFields) {
      strip(value as Record<string, unknown>, kept);
    }
  }
}
