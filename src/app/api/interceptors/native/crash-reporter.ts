import { Injectable } from '@angular/core';
import type { FirebaseCrashlyticsPlugin } from '@capacitor-firebase/crashlytics';
import { registerPlugin } from '@capacitor/core';

export interface StackFrame {
  functionName: string;
  fileName: string;
  lineNumber: number;
  columnNumber: number;
}

// Registered here: the package's own entry would bring Firebase's web library. A browser keeps no reports.
const Crashlytics = registerPlugin<FirebaseCrashlyticsPlugin>('FirebaseCrashlytics', {
  web: { recordException: async () => undefined, sendUnsentReports: async () => undefined },
});

/** The phone's crash reports. */
@Injectable({ providedIn: 'root' })
export class CrashReporter {
  recordException(exception: { message: string; stacktrace: StackFrame[] }): Promise<void> {
    return Crashlytics.recordException(exception);
  }

  sendUnsentReports(): Promise<void> {
    return Crashlytics.sendUnsentReports();
  }
}

/** The frames of a failure's stack, in the notation of Chromium ("at name (file:1:2)") and of Safari ("name@file:1:2"). */
export function stackFrames(failure: unknown): StackFrame[] {
  const lines = String((failure as Error | undefined)?.stack ?? '').split('\n');
  return lines.flatMap((line) => {
    const [, functionName, fileName, row, column] =
      /^\s*(?:at )?(?:(.*?)(?: \(|@))?(.+?):(\d+):(\d+)\)?$/.exec(line) ?? [];
    return fileName
      ? [{ functionName: functionName ?? '', fileName, lineNumber: Number(row), columnNumber: Number(column) }]
      : [];
  });
}
