/*
 * Checks the deployments' records as plain data, and how `completeSettings` adapts one to a host
 * name. The host is passed in as an argument, so the address cases need no change of page. The
 * sandbox record takes its origin from the real `location` once, on import.
 */
import { environment as catering } from './deployments/catering';
import { environment as kiosk } from './deployments/kiosk';
import { environment as phone } from './deployments/phone';
import { environment as sandbox } from './deployments/sandbox';
import { environment as web } from './deployments/web';
import { devEnvironment } from './development-settings';
import { completeSettings } from './environment';
import { productionSettings } from './production-settings';
import type { Settings } from './settings-store';

describe('settings', () => {
  it('sends a site at the platform’s host to that host', () => {
    const addresses = (host: string) => {
      const { apiBaseUrl, siwaRedirectURI } = completeSettings(productionSettings, host);
      return [apiBaseUrl, siwaRedirectURI].map((address) => new URL(address!).host);
    };
    expect(addresses('www.tarvos.example')).toEqual(['www.tarvos.example', 'www.tarvos.example']);
    expect(addresses('tarvos-live.platform.example')).toEqual([
      'tarvos-live.tarvos.example',
      'tarvos-live.tarvos.example',
    ]);
    expect(addresses('tarvos-live-2.platform.example')).toEqual(['www.tarvos.example', 'tarvos-live.tarvos.example']);
  });

  it('takes the diagnosis keys only in their own types', () => {
    // The cast lets wrong types through: the text 'true' is not `true` and gives false, the number
    // 1001 gives ''.
    const odd = { debugLaunchAreYouHereModal: 'true', debugAreYouHereVendorId: 1001 } as unknown as Settings;
    expect(completeSettings(odd, '')).toEqual({
      debugLaunchAreYouHereModal: false,
      debugAreYouHereVendorId: '',
      debugAlertCheckoutVendorId: false,
    });
  });

  it('takes the development record as a whole: what it lacks doesn’t come from production', () => {
    expect(devEnvironment).toMatchObject({ envName: 'local', locationSearchRadius: 15, tipAmountDollars: [2, 4, 6] });
    // These keys must be missing altogether: `toHaveProperty` also finds a key that is set to
    // undefined.
    for (const key of ['supportsAPIv5', 'olopay', 'mapProvider', 'URLs', 'debugAreYouHereVendorId']) {
      expect(devEnvironment).not.toHaveProperty(key);
    }
  });

  it('gives only the phone app the phone’s features, and the sandbox no address but the page’s own', () => {
    // The phone record sets no `isMobileApp` itself, so its true comes from the production
    // settings.
    expect([web, catering, kiosk, sandbox, phone].map((settings) => settings.isMobileApp)).toEqual([
      ...[false, false, false, false],
      true,
    ]);
    const addresses = [sandbox.apiBaseUrl, sandbox.radarBaseUrl, ...sandbox.trustedPaymentOrigins!];
    // Three addresses: API, Radar and the single trusted payment origin.
    expect(addresses.map((address) => new URL(address!).origin)).toEqual(Array(3).fill(location.origin));
  });
});
