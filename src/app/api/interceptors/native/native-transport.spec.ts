import { HttpRequest } from '@angular/common/http';
import { TestBed } from '@angular/core/testing';
import { Platform } from '@ionic/angular/platform';
import { settingsStore } from '../../../core/settings/settings-store';
import { CrashReporter } from './crash-reporter';
import { NativeHttpClient } from './native-http-client';
import { NativeTransport } from './native-transport';

describe('NativeTransport', () => {
  afterEach(() => {
    delete settingsStore.cfpd;
    vi.unstubAllGlobals();
  });

  it('reports once that the phone takes no client certificate, and sends requests without it', async () => {
    Object.assign(settingsStore, { cfpd: btoa('secret'), apiBaseUrl: 'https://api.example.test', loggerLevels: [] });
    const fetchCertificate = vi.fn(async () => new Response('certificate'));
    vi.stubGlobal('fetch', fetchCertificate);
    TestBed.configureTestingModule({ providers: [{ provide: Platform, useValue: { ready: async () => 'dom' } }] });
    const reports = vi.spyOn(TestBed.inject(CrashReporter), 'recordException');
    const answer = { status: 200, data: '{}', headers: {}, url: '' };
    vi.spyOn(TestBed.inject(NativeHttpClient), 'sendRequest').mockResolvedValue(answer);
    const send = () => TestBed.inject(NativeTransport).send(new HttpRequest('GET', 'https://api.example.test/menu'));

    await send();
    fetchCertificate.mockClear();
    expect((await send()).status).toBe(200);
    expect(fetchCertificate).not.toHaveBeenCalled();
    expect(reports).toHaveBeenCalledOnce();
  });
});
