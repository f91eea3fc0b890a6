import type { Injector } from '@angular/core';
import { ToastController } from '@ionic/angular/toast-controller';
import { addIcons } from 'ionicons';
import { checkmarkCircleOutline } from 'ionicons/icons';

/** Loaded when it is needed: hardly any guest ever sees it. */
export async function showCopied(injector: Injector, label: string): Promise<void> {
  addIcons({ checkmarkCircleOutline });
  const toast = await injector.get(ToastController).create({
    message: `Copied ${label} To Clipboard`,
    duration: 2500,
    position: 'bottom',
    icon: 'checkmark-circle-outline',
    color: 'light',
  });
  await toast.present();
}
