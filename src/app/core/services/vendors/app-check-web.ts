/*
 * Obtains App Check tokens in a browser. Initialisation stores the app and site key and waits for
 * reCAPTCHA; it must come first, because a renewal reads both and calls the global that the script
 * sets up. A token request then returns the kept token or first renews it, which swaps a fresh
 * reCAPTCHA answer for a new token and a new end time.
 */
import type { AppCheckPlugin, FirebaseApp } from './app-check-plugin';
import { addScript } from '../page/template-service';

interface Recaptcha {
  ready(callback: () => void): void;
  execute(siteKey: string, options: { action: string }): Promise<string>;
}

const RECAPTCHA = 'https://www.google.com/recaptcha/api.js?render=';
const APP_CHECK = 'https://firebaseappcheck.googleapis.com/v1';

/** Exchanges an answer of reCAPTCHA v3 for an App Check token, and keeps that until shortly before it ends. */
export class AppCheckWeb implements AppCheckPlugin {
  private app!: FirebaseApp;
  private siteKey = '';
  private token = '';
  /**
   * Zero lies in the past, so the first request for a token renews.
   */
  private validUntil = 0;

  async initialize({ app, siteKey = '' }: { app: FirebaseApp; siteKey?: string }): Promise<void> {
    this.app = app;
    this.siteKey = siteKey;
    await loadRecaptcha(siteKey);
  }

  async getToken({ forceRefresh }: { forceRefresh: boolean }): Promise<{ token: string }> {
    if (forceRefresh || Date.now() >= this.validUntil) await this.renew();
    return { token: this.token };
  }

  private async renew(): Promise<void> {
    const { apiKey, appId, projectId } = this.app;
    const answer = await recaptcha().execute(this.siteKey, { action: 'fire_app_check' });
    const address = `${APP_CHECK}/projects/${projectId}/apps/${appId}:exchangeRecaptchaV3Token?key=${apiKey}`;
    const response = await fetch(address, {
      method: 'POST',
      headers: { 'Content-Type': 'application/json' },
      body: JSON.stringify({ recaptcha_v3_token: answer }),
    });
    if (!response.ok) throw new Error(`App Check refused the exchange with status ${response.status}`);
    const { token, ttl } = (await response.json()) as { token: string; ttl: string }; // ttl reads "3600s"
    // Reached only after a successful exchange, so a failed renewal leaves the former token and
    // its end time as they were.
    this.token = token;
    // parseFloat stops at the letter: "3600s" gives 3600, less 60 is 3540 seconds or 3,540,000 ms.
    // The minute in hand keeps a token from running out just after it is given out.
    this.validUntil = Date.now() + (parseFloat(ttl) - 60) * 1000;
  }
}

function recaptcha(): Recaptcha {
  return (globalThis as unknown as { grecaptcha: Recaptcha }).grecaptcha;
}

async function loadRecaptcha(siteKey: string): Promise<void> {
  if (!(await addScript(RECAPTCHA + encodeURIComponent(siteKey)))) throw new Error('reCAPTCHA could not be loaded');
  await new Promise<void>((resolve) => recaptcha().ready(resolve));
}
