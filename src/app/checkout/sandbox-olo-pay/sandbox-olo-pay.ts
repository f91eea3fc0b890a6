import type { OloPayAdapter } from '../../core/contracts/olo-pay-adapter';
import { HostedCardElements } from './hosted-card-elements';
import { WalletButton } from './wallet-button';

/** Olo Pay as the sandbox at `origin` plays it. No real service speaks with these frames' messages. */
export function sandboxOloPay(origin: string): OloPayAdapter {
  return {
    cardElements: (environment) => new HostedCardElements(origin, environment),
    wallet: (environment) => new WalletButton(origin, environment),
  };
}
