import { Injectable } from '@angular/core';
import { settingsStore } from '../../core/settings/settings-store';
import { markStartupStep, warnOfFailedTask } from './start-steps';

interface StartupTask {
  name: string;
  task: () => unknown;
}

/** Milliseconds until the first screen is drawn, and between two tasks, so that they don't block the page in one burst. */
const FIRST_GAP = 500;
const TASK_GAP = 25;

/** Holds back the work that the first screen doesn't need until the guest can use that screen. */
@Injectable({ providedIn: 'root' })
export class StartupQueue {
  private deferredStartupTasks: StartupTask[] = [];
  private hasMarkedInitialInteractive = false;

  /** Each task fails alone. */
  deferStartupTask(name: string, task: () => unknown): void {
    if (this.hasMarkedInitialInteractive) void this.runDeferredTask({ name, task });
    else this.deferredStartupTasks.push({ name, task });
  }

  /** The first of several signals counts. */
  markInitialInteractive(reason: string): void {
    if (this.hasMarkedInitialInteractive) return;
    this.hasMarkedInitialInteractive = true;
    markStartupStep('initial-ui-interactive', { reason });
    if (settingsStore.isMobileApp) void this.hideSplash();
    this.deferredStartupTasks
      .splice(0)
      .forEach((task, position) => setTimeout(() => void this.runDeferredTask(task), FIRST_GAP + position * TASK_GAP));
  }

  private async runDeferredTask({ name, task }: StartupTask): Promise<void> {
    try {
      await task();
      markStartupStep('deferred-task-complete', { name });
    } catch (failure) {
      warnOfFailedTask(name, failure);
    }
  }

  private async hideSplash(): Promise<void> {
    try {
      const { SplashScreen } = await import('@capacitor/splash-screen');
      await SplashScreen.hide();
      markStartupStep('splash-hidden');
    } catch {
      // the system takes it away after a while
    }
  }
}
