/*
 * Checks how UtilService writes store times and how its phone-layout answer follows a marker
 * element through fake timers.
 */
import { TestBed } from '@angular/core/testing';
import { settingsStore } from '../settings/settings-store';
import { OffsetDate } from './time/offset-date';
import { UtilService } from './util-service';

describe('UtilService', () => {
  const kept = { ...settingsStore };
  afterEach(() => {
    // Keys go first, since Object.assign alone would leave behind those a test has added. The
    // object itself stays, because the service holds the same reference.
    for (const key of Object.keys(settingsStore)) delete settingsStore[key as keyof typeof settingsStore];
    Object.assign(settingsStore, kept);
    document.body.innerHTML = '';
    vi.useRealTimers();
  });

  it.each([
    ['20240115 13:30', -5, '2024-01-15T13:30:00-0500'],
    ['20240115 13:30', 0, '2024-01-15T13:30:00-0000'],
    ['20240115 13:30', 10, '2024-01-15T13:30:00+1000'],
    ['20240115 13:30', -3.5, '2024-01-15T13:30:00-0330'],
    [OffsetDate.parse('20240115 13:30', -5), -6, '2024-01-15T13:30:00-0600'],
    ['2024-01-15T18:30:15.000Z', -5, '2024-01-15T18:30:15.000Z'],
    ['tomorrow', -5, undefined],
  ])('writes the store’s time %s at offset %d as %s', (value, offset, text) => {
    // The OffsetDate row keeps its wall clock of 13:30 and takes only the suffix from the offset
    // passed in: parsed at -5, written with -0600.
    expect(UtilService.parseOloDate(value, offset)).toBe(text);
  });

  it('follows the marker that the phone layout hides, from before it is drawn', async () => {
    vi.useFakeTimers();
    settingsStore.canDisableMap = true;
    const service = TestBed.inject(UtilService);
    const seen: boolean[] = [];
    service.deviceIsMobile.subscribe((isMobile) => seen.push(isMobile));

    // Without the marker the answer is true, and a second look is set for 500 ms later. That look
    // finds the marker and starts listening for resize, which the last step needs.
    expect(service.isMobile('marker')).toBe(true);
    document.body.innerHTML = '<i id="marker"></i>';
    await vi.advanceTimersByTimeAsync(500);
    expect(seen.at(-1)).toBe(false);

    document.getElementById('marker')!.style.display = 'none';
    window.dispatchEvent(new Event('resize'));
    await vi.advanceTimersByTimeAsync(250);
    expect(seen.at(-1)).toBe(true);
  });
});
