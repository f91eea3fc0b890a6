/** The site against the platform's development system. */
export { devEnvironment as environment } from '../development-settings';
