import { addScript } from '../../../core/services/page/template-service';

const SCRIPT = 'https://www.googletagmanager.com/gtm.js';

/** The page's list that the tag manager reads its events from; it waits there until a container has loaded. */
export function dataLayer(): unknown[] {
  return ((window as unknown as { dataLayer?: unknown[] }).dataLayer ??= []);
}

/** Loads the containers once, whoever asks first; a page may also bring the tag manager itself. */
export function loadTagManager(containerIds: string[]): void {
  if (document.querySelector(`script[src^="${SCRIPT}"]`)) return;
  for (const id of containerIds) {
    dataLayer().push({ 'gtm.start': Date.now(), event: 'gtm.js' });
    void addScript(`${SCRIPT}?id=${encodeURIComponent(id)}`);
  }
}
