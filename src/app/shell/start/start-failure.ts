/* eslint-disable no-console -- the logger may not have started either */
import { environment } from '../../core/settings/environment';
import { markStartupStep } from './start-steps';

/** A browser remembers a script that it could not fetch for as long as the page lives, so only a new page helps. */
export function loadAgain(address?: string): void {
  if (address) history.replaceState(null, '', address);
  location.reload();
}

/** In place of an empty page: says that the app didn't start, and offers to load it again. The text table may be what is missing. */
export async function showStartFailure(failure: unknown, address?: string): Promise<void> {
  console.error(failure);
  const screen = document.createElement('div');
  screen.setAttribute('role', 'alert');
  screen.style.cssText =
    'position:fixed;inset:0;background:var(--color-off-white, #fff);display:grid;place-content:center;gap:1rem;padding:1rem;text-align:center';
  const title = document.createElement('h1');
  title.className = 'h2';
  title.textContent = "We couldn't load this page";
  const advice = document.createElement('p');
  advice.textContent = 'Please check your connection and try again.';
  const again = document.createElement('button');
  again.className = 'btn--primary';
  again.textContent = 'Try Again';
  again.onclick = () => loadAgain(address);
  screen.append(title, advice, again);
  (document.querySelector('app-root') ?? document.body).replaceChildren(screen);

  if (!environment.isMobileApp) return;
  try {
    const { SplashScreen } = await import('@capacitor/splash-screen');
    await SplashScreen.hide();
    markStartupStep('splash-hidden-bootstrap-failure');
  } catch (splashFailure) {
    console.error('Failed to hide splash after bootstrap failure', splashFailure);
  }
}
