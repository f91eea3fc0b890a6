import { Injectable } from '@angular/core';
import { inTime } from '../../../core/util/in-time';
import { placesOrder } from '../../request/addresses';

/** Milliseconds after which an answer counts as lost. Left to itself, Android waits for ever, and an app has no reload. */
const PATIENCE = 30_000;
/** The checkout has a limit of its own, and then still takes a payment's late answer while it looks at the bag. */
const PAYMENT_PATIENCE = 60_000;

export interface NativeRequest {
  url: string;
  method: string;
  params: Record<string, string>;
  headers: Record<string, string>;
  data: unknown;
}

export interface NativeAnswer {
  status: number;
  /** Text, or the record that the phone has already read from it. */
  data: unknown;
  headers: Record<string, string>;
  url: string;
}

/** Trying again won't help. */
export class NotSupported extends Error {}

/**
 * The phone's own HTTP client, which no web view's rules bind; in a browser it falls back to the browser's. A refused request
 * may come back as an answer or as a failure with a `status`; a failure without one means that nothing was sent.
 */
@Injectable({ providedIn: 'root' })
export class NativeHttpClient {
  private readonly headersByHost = new Map<string, Record<string, string>>();

  async sendRequest(address: string, options: NativeRequest): Promise<NativeAnswer> {
    const { CapacitorHttp } = await import('@capacitor/core');
    const headers = { ...options.headers, ...this.headersByHost.get(new URL(address).host) };
    const hasBody = !['get', 'head'].includes(options.method);
    const hasType = Object.keys(headers).some((name) => name.toLowerCase() === 'content-type');
    if (hasBody && !hasType) headers['Content-Type'] = 'application/json'; // the phone sends no body without one
    const patience = placesOrder(options.url) ? PAYMENT_PATIENCE : PATIENCE;
    const limits = { connectTimeout: patience, readTimeout: patience }; // the phone lets go of the connection, too
    const data = hasBody ? options.data : undefined;
    const answer = CapacitorHttp.request({ ...options, ...limits, url: address, headers, data });
    return inTime(answer, patience, new Error(`No answer within ${patience} ms`));
  }

  async setCookie(address: string, cookie: string): Promise<void> {
    const { CapacitorCookies } = await import('@capacitor/core');
    const [, key, value] = /^([^=]*)=?(.*)$/s.exec(cookie)!;
    await CapacitorCookies.setCookie({ url: address, key, value });
  }

  /** Sent with every request to the host from now on. */
  setHeader(host: string, name: string, value: string): void {
    this.headersByHost.set(host, { ...this.headersByHost.get(host), [name]: value });
  }

  /** To present a client certificate (PKCS #12) from now on. Left to connect: Capacitor's HTTP client can't. */
  setClientAuthMode(_mode: 'buffer', _options: { rawPkcs: ArrayBuffer; pkcsPassword: string }): Promise<void> {
    return Promise.reject(new NotSupported('Client certificates are not supported by this shell'));
  }
}
