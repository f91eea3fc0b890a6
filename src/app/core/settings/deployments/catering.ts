import type { Settings } from '../settings-store';
import { environment as web } from './web';

/** The catering site: the same app at its own address, to which guests must come back after signing in elsewhere. */
export const environment: Settings = {
  ...web,
  punchhRedirectUri: `${web.cateringbaseUrl}/oauth/callback`,
  siwaRedirectURI: `${web.cateringbaseUrl}/apple/signin`,
};
