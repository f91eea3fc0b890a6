import { Injectable } from '@angular/core';

export interface LoadedScript {
  script: string;
  loaded: boolean;
  status: string;
}

/** Loads the scripts of payment providers and other outside services, each once. */
@Injectable({ providedIn: 'root' })
export class TemplateService {
  readonly scripts: Record<string, { loaded: boolean }> = {};
  private readonly loading = new Map<string, Promise<LoadedScript>>();

  /** Never rejects: `loaded` tells whether the script is there. After a failure the next call tries again. */
  loadScript(script: string): Promise<LoadedScript> {
    const entry = (this.scripts[script] ??= { loaded: false });
    if (entry.loaded) return Promise.resolve({ script, loaded: true, status: 'Already Loaded' });
    const running = this.loading.get(script) ?? this.addElement(script).finally(() => this.loading.delete(script));
    this.loading.set(script, running);
    return running;
  }

  private async addElement(script: string): Promise<LoadedScript> {
    const loaded = await addScript(script);
    this.scripts[script].loaded = loaded;
    return { script, loaded, status: 'Loaded' };
  }
}

/** Milliseconds. One hanging request keeps nobody waiting. */
const PATIENCE = 15_000;

/** Whether the script has arrived. For code outside the injector, such as a plugin's web half, which asks only once. */
export function addScript(address: string): Promise<boolean> {
  return new Promise((resolve) => {
    const element = document.createElement('script');
    element.onload = () => resolve(true);
    element.onerror = () => resolve(false);
    setTimeout(resolve, PATIENCE, false);
    element.src = address;
    document.head.appendChild(element);
  });
}
