import type { FirebaseAnalyticsPlugin } from './firebase-analytics-plugin';
import { addScript } from '../page/template-service';

const LOADER = 'https://www.googletagmanager.com/gtag/js?id=';

/** Firebase Analytics in a browser is the site tag of its measurement id. */
export class FirebaseAnalyticsWeb implements FirebaseAnalyticsPlugin {
  private measurementId?: string;

  async initializeFirebase({ measurementId }: { measurementId?: string }): Promise<void> {
    if (!measurementId) throw new Error('Firebase Analytics needs a measurement id');
    const isLoaded = await addScript(LOADER + encodeURIComponent(measurementId));
    if (!isLoaded) throw new Error('Firebase Analytics could not be loaded');
    this.measurementId = measurementId;
    this.tag('js', new Date());
    this.tag('config', measurementId, { send_page_view: false }); // the app reports its page views itself
  }

  async setEnabled(): Promise<void> {
    if (!this.measurementId) throw new Error('Firebase Analytics is not initialized');
  }

  async setUserId({ userId }: { userId: string | null }): Promise<void> {
    this.tag('set', { user_id: userId });
  }

  async logEvent({ name, params }: { name: string; params?: Record<string, unknown> }): Promise<void> {
    this.tag('event', name, params);
  }

  /** The site tag reads only entries that are an `arguments` object. */
  private tag(..._command: unknown[]): void {
    const layer = ((window as unknown as { dataLayer?: unknown[] }).dataLayer ??= []);
    // eslint-disable-next-line prefer-rest-params
    layer.push(arguments);
  }
}
