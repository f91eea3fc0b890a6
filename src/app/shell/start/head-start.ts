import type { TranslationObject } from '@ngx-translate/core';
import { askForMenuEarly } from '../../api/interceptors/early-menu';
import { environment } from '../../core/settings/environment';
import { settingsStore } from '../../core/settings/settings-store';
import { fetchAhead, stepAt } from './downloads/downloads';

// The first lines that run. What the first screen needs is on its way while the rest of the app gets ready.
Object.assign(settingsStore, environment); // ahead of the core module, which completes them
document.documentElement.classList.add('js'); // styles can tell that scripts run

// Not from the top level: a browser that notes who made a request would parse the whole first download a second time.
const begun = Promise.resolve().then(() => {
  askForMenuEarly();
  const { needs } = stepAt(location.pathname);
  if (needs) void fetchAhead(needs); // the router would ask only after the route tables above the page have come
});

/** The English texts. As data they need no compiling; every screen waits for them. */
export const texts: Promise<TranslationObject> = begun.then(load).catch(load);

async function load(): Promise<TranslationObject> {
  const answer = await fetch('assets/i18n/en.json', { cache: 'no-cache' }); // those of an earlier release lack texts
  if (!answer.ok) throw new Error(`The texts could not be loaded (${answer.status})`);
  return answer.json();
}
