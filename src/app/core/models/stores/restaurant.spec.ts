/*
 * Checks what `Restaurant` derives from a store record: opening state, hour labels, delivery mode
 * and the values that its constructor adjusts. The cases build stores from small helpers that
 * imitate the API's nested `calendars.calendar` list. The clock and the settings store are shared
 * between cases, so both are reset after each one.
 */
import { settingsStore } from '../../settings/settings-store';
import { Restaurant } from './restaurant';

const utcoffset = -5;
const range = (weekday: string, start: string, end: string) => ({ weekday, start, end });
const hours = (type: string, ...ranges: object[]) => ({ type, ranges });
const store = (fields: object = {}, ...calendar: object[]) =>
  new Restaurant({ id: 1001, utcoffset, isavailable: true, calendars: { calendar }, ...fields });

afterEach(() => {
  vi.useRealTimers();
  delete settingsStore.availabilityMessages;
});

describe('the hours of a day', () => {
  const split = [range('Mon', '20240115 11:00', '20240115 14:00'), range('Mon', '20240115 17:00', '20240115 22:00')];
  // Sunday's range runs into Monday. At 01:00 on Monday the store is still open in it; at 03:00 it
  // is over and Monday's own range is the next.
  const late = [range('Sun', '20240114 10:00', '20240115 02:00'), range('Mon', '20240115 10:00', '20240116 02:00')];

  it.each([
    ['the second range of a day', split, '18:00', true, '5:00 PM to 10:00 PM'],
    ['before two ranges', split, '09:00', false, '11:00 AM to 2:00 PM'],
    ['between two ranges', split, '15:00', false, '5:00 PM to 10:00 PM'],
    ['after two ranges', split, '23:00', false, '5:00 PM to 10:00 PM'],
    ['after midnight', late, '01:00', true, '10:00 AM to 2:00 AM'],
    ['after closing', late, '03:00', false, '10:00 AM to 2:00 AM'],
    ['a closed day', [], '12:00', false, 'Closed'],
  ])('%s', (_case, ranges, time, open, label) => {
    // Set before the store is built, because the constructor works out `isOpen` and today's label
    // from the current time. The -05:00 matches `utcoffset`, so 18:00 here is 18:00 at the store.
    vi.useFakeTimers({ now: new Date(`2024-01-15T${time}:00-05:00`) });
    const built = store({}, hours('business', ...ranges));
    // Going through JSON turns the calendar instances into plain data and leaves `calendars` a
    // bare list, so this also covers the constructor's other input form.
    const kept = new Restaurant(JSON.parse(JSON.stringify(built)));
    for (const each of [built, kept]) {
      expect([each.isOpen, each.hoursLabelToday, each.hasHoursForToday]).toEqual([open, label, ranges.length > 0]);
    }
    // Both late ranges have the same label, so only the start date shows which one was chosen: the
    // 14th while open, the 15th after closing.
    if (ranges === late) expect(built.getHoursForToday().start?.format('D')).toBe(open ? '14' : '15');
  });
});

it('labels the week, empty when the hours come from elsewhere', () => {
  const business = hours(
    'business',
    range('Mon', '20240115 00:00', '20240116 00:00'),
    range('Tue', '20240116 00:00', '20240116 17:00'),
    range('Wed', '20240117 11:00', '20240117 14:00'),
    range('Wed', '20240117 17:00', '20240118 00:00'),
    range('Wed', '20240124 09:00', '20240124 10:00'),
  );
  // The range on the 24th must not show up: only ranges on the same date as the first Wednesday,
  // the 17th, are joined.
  const week = store({}, business).carryoutHoursLabel!;
  expect(week.map(({ day }) => day.slice(0, 3)).join()).toBe('Sun,Mon,Tue,Wed,Thu,Fri,Sat');
  expect(week.slice(0, 4).map((entry) => entry.hours)).toEqual([
    'Closed',
    '24 hours',
    '12:00 AM to 5:00 PM',
    '11:00 AM to 2:00 PM, 5:00 PM to midnight',
  ]);
  // A source other than "olo" blanks every label, even on days without a range that would
  // otherwise read "Closed".
  const elsewhere = store({ quorva: { calendars_source: 'brand' } }, business).carryoutHoursLabel!;
  expect(elsewhere.map((entry) => entry.hours).join('')).toBe('');
  // Null means unknown here, not closed: without a list of calendars the hours are never worked
  // out.
  expect(store({ calendars: undefined }).isOpen).toBeNull();
});

it.each([
  [{ candeliver: true, supportsdispatch: true }, 'delivery', '9:00 AM to 5:00 PM'],
  [{ supportsdispatch: true }, 'dispatch', '10:00 AM to 6:00 PM'],
])('delivers as the store does: %o', (flags, mode, label) => {
  const delivering = store(
    { ...flags, canpickup: true, supportsdinein: true },
    hours('delivery', range('Sun', '20240114 09:00', '20240114 17:00')),
    hours('dispatch', range('Sun', '20240114 10:00', '20240114 18:00')),
  );
  // With both flags set, the store's own delivery wins and its hours fill `dispatchHoursLabel`;
  // entry 0 is Sunday.
  expect([delivering.getDeliveryMode(), delivering.dispatchHoursLabel![0].hours]).toEqual([mode, label]);
  expect(delivering.getSupportedHandoffModes()).toEqual(['pickup', 'dinein']);
  expect(delivering.getSupportedHandoffModes(true)).toEqual(['pickup', 'dinein', 'delivery']);
});

it('takes no orders unless it says that it is available, and keeps what it does not know', () => {
  settingsStore.availabilityMessages = { Down: 'Please call us.' };
  const source = {
    supportsonlineordering: true,
    availabilitymessage: 'Down',
    customfields: null,
    latitude: 40.5,
    longitude: -74,
    labels: [1],
  };
  // `isavailable` is absent, which counts as not available and switches online ordering off. The
  // null `customfields` must survive although the field's default is an empty list.
  const built = new Restaurant(source);
  expect(built).toMatchObject({
    supportsonlineordering: false,
    availabilitymessage: 'Please call us.',
    customfields: null,
    labels: [1],
  });
  expect(built.directionsURL).toMatch(/\/maps\/dir\/\?api=1&destination=40\.5,-74$/);
  // The constructor changes a copy, so the caller's record keeps its true.
  expect(source.supportsonlineordering).toBe(true);
});
