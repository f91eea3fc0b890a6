import type { Settings } from '../settings-store';
import { environment as sandbox } from './sandbox';

/** The sandbox site while it is being worked on: with the style guide at /dev and a talkative log. */
export const environment: Settings = { ...sandbox, production: false };
