import { Injectable } from '@angular/core';

export interface StackFrame {
  functionName: string;
  fileName: string;
  lineNumber: number;
  columnNumber: number;
}

/** The phone shell's crash reports. The shell binds its plugin here; a browser keeps none. */
@Injectable({ providedIn: 'root' })
export class CrashReporter {
  recordException(_exception: { message: string; stacktrace: StackFrame[] }): Promise<void> {
    return Promise.resolve();
  }

  sendUnsentReports(): Promise<void> {
    return Promise.resolve();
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
