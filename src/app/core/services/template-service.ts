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

  private addElement(script: string): Promise<LoadedScript> {
    return new Promise((resolve) => {
      const element = document.createElement('script');
      const finish = (loaded: boolean) => {
        this.scripts[script].loaded = loaded;
        resolve({ script, loaded, status: 'Loaded' });
      };
      element.onload = () => finish(true);
      element.onerror = () => finish(false);
      element.src = script;
      document.head.appendChild(element);
    });
  }
}
