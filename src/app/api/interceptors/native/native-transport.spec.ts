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
    vi.useRealTimers();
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

  it.each([
    ['baskets/1/validate', 30_000],
    ['pci/submit/1', 60_000], // the checkout gives up before, and asks the bag what has become of the payment
  ])('gives %s up when no answer comes, like a lost connection', async (path, patience) => {
    Object.assign(settingsStore, { apiBaseUrl: 'https://api.example.test', loggerLevels: [] });
    const hangs = vi.fn(() => new Promise(() => undefined));
    vi.stubGlobal('fetch', hangs);
    vi.useFakeTimers();
    TestBed.configureTestingModule({ providers: [{ provide: Platform, useValue: { ready: async () => 'dom' } }] });
    const lost = vi.fn();
    const request = new HttpRequest('POST', `https://api.example.test/${path}`, {});
    TestBed.inject(NativeTransport).send(request).catch(lost);
    await vi.waitFor(() => expect(hangs).toHaveBeenCalled());

    await vi.advanceTimersByTimeAsync(patience - 1000);
    expect(lost).not.toHaveBeenCalled();
    await vi.advanceTimersByTimeAsync(1000);
    expect(lost).toHaveBeenCalledWith(expect.objectContaining({ status: 0 }));
  });
});
