/*
 * Compares the installed version with a minimum from remote configuration and, when it is lower,
 * sets `updateRequired` on the shared `NativeShellService` and shows the alert. Nothing here
 * clears that flag, so each later `remind()` shows the alert again without another fetch.
 */
import { Injectable, inject } from '@angular/core';
import { NativeShellService } from '../../core/flows/native-shell-service';
import { settingsStore } from '../../core/settings/settings-store';
import { compareVersions } from '../../core/util/versions';

/** Turns guests away whose installed app is too old to order with. */
@Injectable({ providedIn: 'root' })
export class ForcedUpdateService {
  private readonly nativeShellService = inject(NativeShellService);

  async checkVersion(): Promise<void> {
    if (!settingsStore.requireForcedUpdate || !settingsStore.firebaseUpdateKey) return;
    const minimum = await this.minimumVersion(settingsStore.firebaseUpdateKey);
    // An empty minimum, which is what a browser gets, ends the check before the installed version
    // is asked for. With 2.9.1 installed and 2.10.0 as the minimum it goes on to the alert.
    if (!minimum || !compareVersions(await this.installedVersion(), '<', minimum)) return;
    this.nativeShellService.updateRequired = true;
    this.remind();
  }

  /** For every return to the app: the alert can be left, the need can't. */
  remind(): void {
    if (this.nativeShellService.updateRequired) void this.nativeShellService.notifyForcedUpdate();
  }

  async minimumVersion(key: string): Promise<string> {
    const { RemoteConfig } = await import('./remote-config');
    await RemoteConfig.fetchConfig({ minimumFetchIntervalInSeconds: 3600 });
    await RemoteConfig.fetchAndActivate();
    return (await RemoteConfig.getString({ key })).value;
  }

  async installedVersion(): Promise<string> {
    const { App } = await import('@capacitor/app');
    return (await App.getInfo()).version;
  }
}
