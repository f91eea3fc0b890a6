/*
 * Admits a route only where the production setting is exactly false; an undefined setting keeps it
 * closed.
 */
import { Injectable } from '@angular/core';
import type { CanActivate } from '@angular/router';
import { settingsStore } from '../../../core/settings/settings-store';

@Injectable({ providedIn: 'root' })
export class DevOnlyGuard implements CanActivate {
  canActivate(): boolean {
    return settingsStore.production === false;
  }
}
