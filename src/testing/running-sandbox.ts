import { type ChildProcess, spawn } from 'node:child_process';
import type { Entry } from '../../sandbox/journal';
import type { BasketRecord } from '../../sandbox/records';
import { environment } from '../app/core/settings/environment';
import { settingsStore } from '../app/core/settings/settings-store';

/** `owner` is the guest's e-mail address. */
interface Held {
  basket: BasketRecord & { owner: string | null };
  order: { status: string; total: number; owner: string | null };
}

/** A sandbox of a spec's own, on a free port, which the app's settings point to. */
export class RunningSandbox {
  private constructor(
    private readonly process: ChildProcess,
    readonly address: string,
  ) {}

  static async start(): Promise<RunningSandbox> {
    const process = spawn('node', ['--import', 'tsx', 'sandbox/server.ts', '--port', '0'], {
      stdio: ['ignore', 'pipe', 'inherit', 'ipc'], // the channel tells it when the spec's process is gone
    });
    const address = await new Promise<string>((resolve, reject) => {
      let output = '';
      process.stdout!.on('data', (data) => {
        output += data;
        const found = /Sandbox ready at (\S+)/.exec(output);
        if (found) resolve(found[1]);
      });
      process.once('exit', () => reject(new Error(`The sandbox did not start. ${output}`)));
    });
    Object.assign(settingsStore, environment, {
      apiBaseUrl: `${address}/api`,
      radarBaseUrl: `${address}/radar`,
      loggerLevels: [],
    });
    return new RunningSandbox(process, address);
  }

  stop(): void {
    this.process.kill();
  }

  /** Demo data as at the start, and a browser that was never here. */
  async reset(): Promise<void> {
    localStorage.clear();
    sessionStorage.clear();
    await this.control('POST', 'reset');
  }

  /** Trouble for the next matching request, such as `{ path: '/api/olo/baskets/*', status: 503 }`. */
  async fault(fault: Record<string, unknown>): Promise<void> {
    await this.control('POST', 'faults', fault);
  }

  /** Lays fields over a store, product or basket until the reset. */
  async patch(kind: string, id: number | string, set: object): Promise<void> {
    await this.control('POST', 'patch', { kind, id, set });
  }

  /** The settings that docs/back-end.md lists. */
  async set(settings: Record<string, unknown>): Promise<void> {
    await this.control('POST', 'settings', settings);
  }

  /** Fixes how far an order is, whatever the time. */
  async setStatus(order: string, status: string): Promise<void> {
    await this.control('POST', `orders/${order}/status`, { status });
  }

  /** The basket or order as the sandbox holds it. */
  record<Kind extends keyof Held>(kind: Kind, id: string | number): Promise<Held[Kind]> {
    return this.control('GET', `state/${kind}/${id}`);
  }

  /** What the sandbox received, oldest first. */
  requests<Body = unknown>(method: string, path: string): Promise<(Entry & { body: Body })[]> {
    return this.control('GET', `requests?method=${method}&path=${encodeURIComponent(path)}`);
  }

  private async control<T>(method: string, path: string, body?: object): Promise<T> {
    const headers = body && { 'Content-Type': 'application/json' };
    const answer = await fetch(`${this.address}/sandbox/${path}`, {
      method,
      headers,
      body: body && JSON.stringify(body),
    });
    if (!answer.ok) throw new Error(`${method} /sandbox/${path}: ${answer.status} ${await answer.text()}`);
    return answer.status === 204 ? (null as T) : answer.json();
  }
}
