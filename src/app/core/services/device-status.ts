import type { PluginListenerHandle } from '@capacitor/core';
import { Observable, fromEvent, map, merge, startWith } from 'rxjs';

export interface NetworkStatus {
  connected: boolean;
}

/** Whether the device has a network: its present state, then each change. Browsers tell it without a plugin. */
export function networkStatus(isMobileApp: boolean): Observable<NetworkStatus> {
  if (!isMobileApp) {
    return merge(fromEvent(window, 'online'), fromEvent(window, 'offline')).pipe(
      startWith(null),
      map(() => ({ connected: navigator.onLine })),
    );
  }
  return listening(async (tell) => {
    const { Network } = await import('@capacitor/network');
    const handle = await Network.addListener('networkStatusChange', tell);
    tell(await Network.getStatus());
    return [handle];
  });
}

/** Whether the phone's keyboard covers the foot of the screen: told as it begins to move, or once it stands. */
export function keyboardOpen(told: 'before' | 'after'): Observable<boolean> {
  return listening(async (tell) => {
    const { Keyboard } = await import('@capacitor/keyboard');
    return told === 'before'
      ? [
          await Keyboard.addListener('keyboardWillShow', () => tell(true)),
          await Keyboard.addListener('keyboardWillHide', () => tell(false)),
        ]
      : [
          await Keyboard.addListener('keyboardDidShow', () => tell(true)),
          await Keyboard.addListener('keyboardDidHide', () => tell(false)),
        ];
  });
}

/** Listeners of a native plugin as a stream; they go when the subscription ends, also when it ends while they are being added. */
function listening<T>(start: (tell: (value: T) => void) => Promise<PluginListenerHandle[]>): Observable<T> {
  return new Observable((subscriber) => {
    const started = start((value) => subscriber.next(value)).catch((): PluginListenerHandle[] => []); // no such plugin here
    return async () => {
      for (const handle of await started) handle.remove().catch(() => undefined); // gone with the app anyway
    };
  });
}
