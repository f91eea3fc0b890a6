import type { Settings } from '../settings-store';
import { environment as kiosk } from './kiosk';
import { environment as phone } from './phone';
import { environment as web } from './web';

// The page and the sandbox share one origin, whatever its port; the other deployments answer at host names of their own.
const { origin, protocol, hostname, port } = globalThis.location ?? new URL('http://localhost');
const site = (host: string) => `${protocol}//${host}${port && `:${port}`}`;
const deployments: Partial<Record<string, Settings>> = { 'phone.localhost': phone, 'kiosk.localhost': kiosk };

/** The deployment that the host name asks for, on one machine and with the sandbox as its back end. */
export const environment: Settings = {
  ...(deployments[hostname] ?? web),
  apiBaseUrl: `${origin}/api`,
  radarBaseUrl: `${origin}/radar`,
  mapGround: 'outlines',
  trustedPaymentOrigins: [origin],
  oloCheckoutJs: `${origin}/pay/checkout.js`,
  pciProxyJs: `${origin}/pay/card-proxy.js`,
  // At "cards.localhost" new cards go through these two scripts, as they do in the builds that ship.
  ...(hostname !== 'cards.localhost' && {
    oloPayAdapter: () =>
      import('../../../checkout/sandbox-olo-pay/sandbox-olo-pay').then(({ sandboxOloPay }) => sandboxOloPay(origin)),
  }),
  baseUrl: site('localhost'),
  mealTimeMenubaseUrl: site('localhost'),
  cateringbaseUrl: site('catering.localhost'),
  enableNativeHTTP: false,
  pxEnabled: false,
  enableCloudflareManagedChallengeInterceptor: false,
  enableCloudflareTurnstile: false,
  tagManagerIds: [],
};
