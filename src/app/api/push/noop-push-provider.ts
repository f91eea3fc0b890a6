import { Injectable } from '@angular/core';
import type { PushProvider } from '../../core/contracts/push-provider';

/** For deployments whose back end wants to hear nothing of push messages. */
@Injectable({ providedIn: 'root' })
export class NoopPushProvider implements PushProvider {
  initProvider(): null {
    return null;
  }

  onPushTokenReceived(): null {
    return null;
  }

  getProvider(): null {
    return null;
  }

  onPushNotificationReceived(): null {
    return null;
  }

  pushNotificationActionPerformed(): null {
    return null;
  }
}
