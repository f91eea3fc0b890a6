/* eslint-disable no-console -- the logger may not have started either */
import { environment } from '../../core/settings/environment';
import { markStartupStep } from './start-steps';

/** In place of an empty page: says that the app didn't start, and why. */
export async function showStartFailure(failure: unknown): Promise<void> {
  console.error(failure);
  const screen = document.createElement('div');
  screen.setAttribute('role', 'alert');
  screen.style.cssText = 'min-height:100vh;display:grid;place-content:center;gap:1rem;padding:1rem;text-align:center';
  const title = document.createElement('h1');
  title.textContent = 'App failed to start';
  const reason = document.createElement('p');
  reason.textContent = failure instanceof Error ? `${failure.name}: ${failure.message}` : String(failure);
  screen.append(title, reason);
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
