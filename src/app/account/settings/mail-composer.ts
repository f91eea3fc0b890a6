import { registerPlugin } from '@capacitor/core';

/** The phone's own window for a new mail. */
interface MailComposerPlugin {
  isAvailable(options: { app: string }): Promise<{ available: boolean }>;
  open(mail: { app: string; to: string[]; subject: string; body: string }): Promise<void>;
}

export const MailComposer = registerPlugin<MailComposerPlugin>('MailComposer');
