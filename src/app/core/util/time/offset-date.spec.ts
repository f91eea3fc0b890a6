/*
 * Times here are a moment together with a fixed offset in hours, and the tests check both sides:
 * the instant in UTC and what the store's clock shows. They cover reading and restoring, texts
 * that hold no moment, counting across a clock change, and comparison between offsets.
 */
import { OffsetDate } from './offset-date';

const iso = (date: OffsetDate) => date.toJSON();

describe('OffsetDate', () => {
  // The offset is subtracted to reach UTC: 13:30 at -5 is 18:30, at -3.5 it is 17:00. As it is a
  // plain number and no time zone, the hours that New York skips or repeats still have one single
  // instant.
  it.each([
    ['20240115 13:30', -5, '2024-01-15T18:30:00.000Z'],
    ['20240115 13:30', 0, '2024-01-15T13:30:00.000Z'],
    ['20240115 13:30', 10, '2024-01-15T03:30:00.000Z'],
    ['20240115 13:30', -3.5, '2024-01-15T17:00:00.000Z'],
    ['20240310 02:30', -5, '2024-03-10T07:30:00.000Z'], // doesn't exist on the clocks of New York
    ['20241103 01:30', -5, '2024-11-03T06:30:00.000Z'], // exists twice there
  ])('%s at offset %d is %s, and a stored copy shows the store’s clock again', (text, offset, instant) => {
    const time = OffsetDate.parse(text, offset);
    expect(iso(time)).toBe(instant);
    // The three sources are the stored ISO text, the date itself and the store's own notation;
    // each must give back the same clock time and instant.
    for (const copy of [JSON.parse(JSON.stringify(time)), time, text]) {
      const restored = OffsetDate.from(copy, offset)!;
      expect(restored.format('YYYYMMDD HH:mm')).toBe(text);
      expect(restored.valueOf()).toBe(Date.parse(instant));
    }
  });

  it('reads stored times with seconds, and keeps a date’s own offset where the source names none', () => {
    expect(OffsetDate.from('2024-01-15T22:15:42.120Z', -5)!.format('h:mmA')).toBe('5:15PM');
    expect(OffsetDate.from(OffsetDate.parse('20240115 17:15', -5), undefined)!.offset).toBe(-5);
  });

  it.each(['tomorrow', '20240230 10:00', '2024-01-15'])('holds no moment for %s', (text) => {
    const time = OffsetDate.from(text, -5)!;
    const now = OffsetDate.at(Date.now(), -5);
    expect(time.isValid()).toBe(false);
    // A comparison with an invalid time never answers true, in whichever direction it is asked.
    expect([time.isBefore(now), time.isAfter(now), time.isSameDay(now), time.isSameOrAfter(now)]).not.toContain(true);
    // After a trip through JSON an invalid time comes back as null, where reading the bad text
    // itself gives an object that is not valid.
    expect(OffsetDate.from(JSON.parse(JSON.stringify(time)), -5)).toBeNull();
  });

  it('counts on the store’s wall across the device’s clock changes', () => {
    // The clocks of New York go forward on the following night, so a count in that zone would make
    // the day from 23:50 to 23:50 only 23 hours long.
    const evening = OffsetDate.parse('20240309 23:50', -5);
    expect(evening.add(15, 'minute').format('YYYYMMDD HH:mm')).toBe('20240310 00:05');
    expect(evening.add(1, 'day').format('YYYYMMDD HH:mm')).toBe('20240310 23:50');
    expect(evening.add(1, 'day').valueOf() - evening.valueOf()).toBe(24 * 3_600_000);
    expect(evening.startOf('day').set('hour', 2).set('minute', 30).format('dddd, MMMM Do, h:mm A')).toBe(
      'Saturday, March 9th, 2:30 AM',
    );
    expect(evening.format('YYYY-MM-DDTHH:mm:ssZ')).toBe('2024-03-09T23:50:00-05:00');
  });

  it('compares moments, and days at its own offset', () => {
    const here = OffsetDate.parse('20240115 23:30', -5);
    // In UTC this is 04:45 and `here` is 04:30, so `here` is earlier although its clock shows the
    // later time.
    const there = OffsetDate.parse('20240115 22:45', -6);
    expect(here.isBefore(there)).toBe(true);
    expect(here.isSameDay(there)).toBe(true);
    expect(here.isSameDay(OffsetDate.parse('20240116 00:30', -5))).toBe(false);
    // 00:30 at -5 is 23:30 of the 15th at -6. The date that is asked lends its offset, so the
    // answer differs from the line above.
    expect(there.isSameDay(OffsetDate.parse('20240116 00:30', -5))).toBe(true);
    // The bounds themselves do not count as between.
    expect(here.isBetween(here, there)).toBe(false);
  });
});
