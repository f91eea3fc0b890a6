/** The site against the platform's development system: `ng serve -c development,dev-platform`. */
export { devEnvironment as environment } from '../development-settings';
