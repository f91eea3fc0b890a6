import { HttpErrorResponse, HttpHeaders, type HttpRequest, HttpResponse } from '@angular/common/http';
import { Injectable, inject } from '@angular/core';
import { Platform } from '@ionic/angular/platform';
import { settingsStore } from '../../../core/settings/settings-store';
import { tabStorage } from '../../../core/util/browser-storage';
import { LoggerService } from '../../../core/util/logger-service';
import { parseAddress } from '../../request/addresses';
import { CLEARANCE } from '../bot-defence/clearance';
import { CrashReporter, stackFrames } from './crash-reporter';
import { type NativeAnswer, NativeHttpClient, NotSupported } from './native-http-client';

/** Sends requests through the phone's HTTP client instead of the web view's. */
@Injectable({ providedIn: 'root' })
export class NativeTransport {
  private readonly platform = inject(Platform);
  private readonly nativeHttpClient = inject(NativeHttpClient);
  private readonly crashReporter = inject(CrashReporter);
  private readonly logger = inject(LoggerService).for('NativeTransport');
  private loaded = false;

  constructor() {
    void this.initClientAuth();
  }

  async send(request: HttpRequest<unknown>): Promise<HttpResponse<unknown>> {
    const headers = Object.fromEntries(request.headers.keys().map((name) => [name, request.headers.get(name)!]));
    const params = Object.fromEntries(request.params.keys().map((name) => [name, request.params.get(name)!]));
    await this.applyClearance(headers);
    await this.initClientAuth();

    const options = {
      url: request.url,
      method: request.method.toLowerCase(),
      params,
      headers,
      data: request.body ?? {},
    };
    const answer = await this.nativeHttpClient.sendRequest(request.url, options).catch((failure: unknown) => {
      throw asHttpFailure(failure);
    });
    const { status, url } = answer;
    const body = request.responseType === 'text' ? answer.data : parsed(answer.data);
    const response = new HttpResponse({ body, status, url, headers: new HttpHeaders(answer.headers) });
    if (response.ok) return response;
    throw new HttpErrorResponse({ error: body, status, url, headers: response.headers });
  }

  /** What the bot defence handed out in the in-app browser goes along with every request. */
  private async applyClearance(headers: Record<string, string>): Promise<void> {
    const { host } = parseAddress(settingsStore.apiBaseUrl!);
    const cookies = (tabStorage.get(CLEARANCE.cookie) ?? '').split(';').map((cookie) => cookie.trim());
    for (const cookie of cookies.filter(Boolean)) await this.nativeHttpClient.setCookie(`https://${host}/`, cookie);

    const userAgent = tabStorage.get(CLEARANCE.userAgent);
    if (userAgent) this.nativeHttpClient.setHeader(host, 'User-Agent', userAgent);

    const extra = tabStorage.getJson<Record<string, string>>(CLEARANCE.extraHeaders) ?? {};
    for (const [name, value] of Object.entries(extra)) {
      if (name.toLowerCase() === 'authorization') continue; // the guest's session is never replaced from outside
      const present = Object.keys(headers).find((header) => header.toLowerCase() === name.toLowerCase());
      headers[present ?? name] = value;
    }
  }

  /** Every request waits for it, and tries again until it has once succeeded or proved impossible. */
  private async initClientAuth(): Promise<void> {
    if (this.loaded) return;
    try {
      await this.platform.ready();
      const certificate = settingsStore.cfpd && (await this.certificate());
      if (certificate) {
        const pkcsPassword = [...atob(settingsStore.cfpd!)].reverse().join('');
        await this.nativeHttpClient.setClientAuthMode('buffer', { rawPkcs: certificate, pkcsPassword });
      }
      this.loaded = true;
    } catch (failure) {
      if (this.loaded) return; // told by a request that ran beside this one
      this.loaded = failure instanceof NotSupported;
      this.logger.error('=> initClientAuth e: ', failure);
      await this.reportCrash(failure);
    }
  }

  private async certificate(): Promise<ArrayBuffer | null> {
    try {
      const answer = await fetch(`${location.origin}/cert/cert.pfx`);
      return answer.ok ? await answer.arrayBuffer() : null;
    } catch {
      return null; // shipped without one
    }
  }

  private async reportCrash(failure: unknown): Promise<void> {
    try {
      const stacktrace = stackFrames(failure);
      this.logger.log('recordExceptionWithStacktrace => ', stacktrace);
      await this.crashReporter.recordException({ message: 'Non-fatal QV Exception', stacktrace });
      await this.crashReporter.sendUnsentReports();
    } catch (reportFailure) {
      this.logger.error('failed to log errors to crashlytics ', reportFailure);
    }
  }
}

/** Some shells report a refused request as a failure; one without a status got no answer, like 0 on the web. */
function asHttpFailure(failure: unknown): unknown {
  const { status, error, headers, url } = (failure ?? {}) as Partial<NativeAnswer> & { error?: unknown };
  if (!status || status < 0) return new HttpErrorResponse({ error: failure, status: 0 });
  return new HttpErrorResponse({
    error: parsed(error ?? failure),
    status,
    url,
    headers: new HttpHeaders(headers),
  });
}

function parsed(data: unknown): unknown {
  if (typeof data !== 'string') return data;
  try {
    return JSON.parse(data);
  } catch {
    return data; // plain text
  }
}
