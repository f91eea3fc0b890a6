/*
 * Checks the stored push token against a replaceable signed-in guest and the browser's real
 * localStorage: when a token is sent, which records are believed, and what happens with nobody
 * signed in.
 */
import { TestBed } from '@angular/core/testing';
import { AppStateSelectors } from '../../state/app-state-selectors';
import { PushTokenStorageService } from './push-token-storage-service';

describe('PushTokenStorageService', () => {
  // The service reads this same object on every call, so assigning authentication changes the
  // guest without building a new service.
  const snapshot: { authentication: { userId: string } | null } = { authentication: null };
  let service: PushTokenStorageService;

  beforeEach(() => {
    localStorage.clear();
    TestBed.configureTestingModule({ providers: [{ provide: AppStateSelectors, useValue: { snapshot } }] });
    service = TestBed.inject(PushTokenStorageService);
    snapshot.authentication = { userId: 'ann' };
  });
  afterAll(() => localStorage.clear());

  it('sends a token once for each guest, and again after a failure', async () => {
    const sent: string[] = [];
    const send = async (token: string) => void sent.push(`${snapshot.authentication?.userId} ${token}`);
    // A rejected send must leave no record, or the next call with t1 would take it as already
    // sent.
    await expect(service.updateTokenIfChanged('t1', () => Promise.reject(new Error('offline')))).rejects.toThrow(
      'offline',
    );
    await service.updateTokenIfChanged('t1', send);
    await service.updateTokenIfChanged('t1', send);
    snapshot.authentication = { userId: 'bob' };
    await service.updateTokenIfChanged('t1', send);
    // Ann's second successful call finds t1 and sends nothing; Bob has a record of his own, still
    // empty, so the same token goes out again.
    expect(sent).toEqual(['ann t1', 'bob t1']);
  });

  it('takes no record that was copied from another guest, edited or damaged', async () => {
    await service.setToken('t1');
    expect(await service.getToken()).toBe('t1');
    const record = localStorage.getItem('qvpt-ann')!;
    // In turn: a changed token under the old signature, text that is not JSON, and JSON that holds
    // no record.
    for (const forged of [record.replace('t1', 't2'), '{', 'null']) {
      localStorage.setItem('qvpt-ann', forged);
      expect(await service.getToken()).toBeNull();
    }
    // The record is intact but was signed with ann as the key, so the signature computed for bob
    // differs.
    localStorage.setItem('qvpt-bob', record);
    snapshot.authentication = { userId: 'bob' };
    expect(await service.getToken()).toBeNull();
  });

  it('does nothing while nobody is signed in', async () => {
    await service.setToken('t1');
    snapshot.authentication = null;
    await service.setToken('t2');
    await service.removeToken();
    expect(await service.getToken()).toBeNull();
    // Shows both that t2 was written nowhere and that the removal left Ann's record alone.
    expect(Object.keys(localStorage)).toEqual(['qvpt-ann']);
  });

  // The input and digest are a widely known example of HMAC-SHA256, so the check does not lean on
  // the code's own output.
  it('signs as HMAC-SHA256 with the guest as key', async () => {
    expect(await service.generateHmac('The quick brown fox jumps over the lazy dog', 'key')).toBe(
      'f7bc83f430538424b13298e6aa6fb143ef4d59a14946175997479dbc2d1a3cd8',
    );
  });
});
