/*
 * Payloads are stripped in place and compared as they would be sent. The setting for the phone app
 * is shared state, so it is put back after each test.
 */
import { settingsStore } from '../../settings/settings-store';
import { stripEmptyFields } from './strip-empty-fields';

describe('what an analytics payload loses', () => {
  afterEach(() => (settingsStore.isMobileApp = false));

  it('is null, missing and empty, but neither zero, false nor the empty text', () => {
    const payload = {
      items: [],
      coupon: null,
      total: 0,
      first: false,
      note: '',
      store: { id: null },
      tags: ['a', null],
    };
    const stripped = stripEmptyFields(payload);
    expect(stripped).toBe(payload);
    // The null in `tags` is deleted too, which leaves a hole in the list; JSON writes a hole as
    // null. `store` stays as an empty record, because emptiness is checked before its fields are
    // stripped.
    expect(JSON.parse(JSON.stringify(stripped))).toEqual({
      total: 0,
      first: false,
      note: '',
      store: {},
      tags: ['a', null],
    });
    expect(stripEmptyFields(null)).toEqual({});
  });

  it('is also the id of a guest without a session, in the phone app only', () => {
    expect(stripEmptyFields({ user_id: null })).toEqual({ user_id: null });
    settingsStore.isMobileApp = true;
    expect(stripEmptyFields({ user_id: null })).toEqual({});
  });
});
