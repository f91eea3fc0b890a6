/*
 * Runs one sequence of keeping and forgetting over a storage that works, refuses writes or can't
 * even be reached, and expects the same answers each time.
 */
import { deviceStorage, tabStorage } from './browser-storage';

const refuse = () => {
  throw new DOMException('refused', 'SecurityError');
};

afterEach(() => {
  vi.restoreAllMocks();
  localStorage.clear();
});

it.each<[string, () => unknown]>([
  ['works', () => undefined],
  ['is full', () => vi.spyOn(Storage.prototype, 'setItem').mockImplementation(refuse)],
  ['is blocked', () => vi.spyOn(globalThis, 'localStorage', 'get').mockImplementation(refuse)],
])('keeps and forgets when the storage %s', (_, arrange) => {
  arrange();
  const keys = ['appleUser', 'order-start-time-17', 'orderPrepTime', 'appleUsers'];
  for (const key of keys) deviceStorage.setJson(key, { key });
  expect(deviceStorage.getJson('appleUser')).toEqual({ key: 'appleUser' });
  expect(tabStorage.get('appleUser')).toBeNull();

  deviceStorage.forgetGuest();
  // "order-start-time-17" goes by its prefix, "appleUser" by its full name, so "appleUsers" stays.
  expect(keys.filter((key) => deviceStorage.get(key))).toEqual(['orderPrepTime', 'appleUsers']);
  for (const key of keys) deviceStorage.remove(key);
  expect(keys.filter((key) => deviceStorage.get(key))).toEqual([]);
});

it('prefers what another tab writes to what was refused here, and reads a damaged record as none', () => {
  // Only the first write is refused. The direct one below succeeds, and its text no longer equals
  // the null that the refused one stood over, so it wins.
  vi.spyOn(Storage.prototype, 'setItem').mockImplementationOnce(refuse);
  deviceStorage.set('note', 'refused');
  localStorage.setItem('note', '{"from another tab');
  expect([deviceStorage.get('note'), deviceStorage.getJson('note')]).toEqual(['{"from another tab', null]);
  deviceStorage.remove('note');
});
