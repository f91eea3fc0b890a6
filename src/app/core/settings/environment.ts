import { environment as deployment } from './deployment';
import type { Settings } from './settings-store';

/** Marks the hosts at which the platform itself serves the site, beside the brand's own "www" address. */
const PLATFORM_LABEL = 'tarvos-live';

/** The settings of this build. Brand classes read them here, the core reads its copy in `settingsStore`. */
export const environment = completeSettings(deployment, globalThis.location?.hostname ?? '');

/**
 * Gives the diagnosis keys their types whatever the deployment says, and sends a site that the platform serves to the
 * platform's host: its requests and Apple's sign-in must not cross to the brand's address.
 */
export function completeSettings(settings: Settings, hostName: string): Settings {
  const { apiBaseUrl, siwaRedirectURI, debugAreYouHereVendorId: vendorId } = settings;
  const toPlatform = (address?: string) => address?.replace('www.', `${PLATFORM_LABEL}.`);
  return {
    ...settings,
    ...(hostName.includes(PLATFORM_LABEL) && { siwaRedirectURI: toPlatform(siwaRedirectURI) }),
    ...(hostName.includes(`${PLATFORM_LABEL}.`) && { apiBaseUrl: toPlatform(apiBaseUrl) }),
    debugLaunchAreYouHereModal: settings.debugLaunchAreYouHereModal === true,
    debugAreYouHereVendorId: typeof vendorId === 'string' ? vendorId : '',
    debugAlertCheckoutVendorId: settings.debugAlertCheckoutVendorId === true,
  };
}
