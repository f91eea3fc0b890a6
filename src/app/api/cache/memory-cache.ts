import { Injectable } from '@angular/core';

/** The models built from answers, by cache key: what a whole response's "ui-cache-key" header leads to. */
@Injectable({ providedIn: 'root' })
export class MemoryCache {
  private readonly models = new Map<string, unknown>();

  set(key: string, value: unknown): void {
    this.models.set(key, value);
  }

  get<T = unknown>(key: string): T | undefined {
    return this.models.get(key) as T | undefined;
  }

  delete(key: string): void {
    this.models.delete(key);
  }
}
