/** The site against the platform's development system; docs/settings.md has the command. */
export { devEnvironment as environment } from '../development-settings';
