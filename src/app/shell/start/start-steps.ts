/* eslint-disable no-console -- read in the console of a device at hand, whatever the logger's levels */

/** One step of the start, with its time. */
export interface StartupMark {
  step: string;
  epochMs: number;
  sinceJsEntryMs: number;
  extra?: Record<string, unknown>;
}

export interface StartupMetrics {
  jsEntryEpochMs: number;
  marks: StartupMark[];
}

declare global {
  interface Window {
    __startupMetrics?: StartupMetrics;
  }
}

/** Notes when a step of the start was reached, for measuring the way to the first interactive screen. */
export function markStartupStep(step: string, extra?: Record<string, unknown>): void {
  const epochMs = Date.now();
  const metrics = (window.__startupMetrics ??= { jsEntryEpochMs: epochMs, marks: [] });
  const sinceJsEntryMs = epochMs - metrics.jsEntryEpochMs;
  metrics.marks.push({ step, epochMs, sinceJsEntryMs, extra });
  console.log(`[startup] ${step} +${sinceJsEntryMs}ms`, extra ?? '');
}

export function warnOfFailedTask(name: string, failure: unknown): void {
  console.warn(`[startup] deferred task failed: ${name}`, failure);
}
