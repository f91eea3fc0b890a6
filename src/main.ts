import './app/shell/start/head-start'; // first: it asks for what the first screen needs
import { bootstrapApplication } from '@angular/platform-browser';
import { ignoreSecondTaps } from './app/core/services/page/second-tap';
import { appConfig } from './app/shell/start/app-config';
import { AppComponent } from './app/shell/start/app-component';
import { showStartFailure } from './app/shell/start/start-failure';
import { markStartupStep } from './app/shell/start/start-steps';

async function mainBootstrap(): Promise<void> {
  markStartupStep('js-entry');
  ignoreSecondTaps();
  try {
    await bootstrapApplication(AppComponent, appConfig);
    markStartupStep('bootstrap-complete');
  } catch (failure) {
    await showStartFailure(failure);
  }
}

setTimeout(() => void mainBootstrap()); // the requests of the head start leave first
