import type { Settings } from '../settings-store';
import { environment as web } from './web';

// The page and the sandbox share one origin, whatever its port; the catering twin answers at a host name of its own.
const { origin, protocol, port } = globalThis.location ?? new URL('http://localhost');
const site = (host: string) => `${protocol}//${host}${port && `:${port}`}`;

/** The ordering site on one machine, with the sandbox as its back end. */
export const environment: Settings = {
  ...web,
  apiBaseUrl: `${origin}/api`,
  radarBaseUrl: `${origin}/radar`,
  mapGround: 'outlines',
  trustedPaymentOrigins: [origin],
  baseUrl: site('localhost'),
  mealTimeMenubaseUrl: site('localhost'),
  cateringbaseUrl: site('catering.localhost'),
  pxEnabled: false,
  enableCloudflareManagedChallengeInterceptor: false,
  enableCloudflareTurnstile: false,
  tagManagerIds: [],
};
