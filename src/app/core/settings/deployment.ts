/** The deployment of a plain build. A build for another one puts its file from `deployments/` in the place of this one. */
export { environment } from './deployments/web';
