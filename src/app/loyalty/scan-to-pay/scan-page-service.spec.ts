/*
 * Checks when a guest gets the new scan page, with a real store behind the service. Either the
 * guest's own answer or the admin option is enough, and the decision holds until `cleanup` ends
 * the visit.
 */
import { TestBed } from '@angular/core/testing';
import { AdminOption } from '../../core/models/screens/admin-option';
import { PunchhUser } from '../../core/models/providers/punchh-user';
import { LocalAppStateActions } from '../../core/state/local-app-state-actions';
import { StateDispatcher } from '../../core/state/state-dispatcher';
import { provideAppStore } from '../../core/state/store/provide-app-store';
import { ScanPageService } from './scan-page-service';

it('shows the new scan page to guests who opted in, or to everybody, and decides once a visit', async () => {
  TestBed.configureTestingModule({ providers: [provideAppStore()] });
  const service = TestBed.inject(ScanPageService);
  const optIn = (upf0: string) =>
    TestBed.inject(StateDispatcher).dispatch('PUNCHH_USER', new PunchhUser({ profile_field_answers: { upf0 } }));
  // The value stays 'TRUE' throughout, in capitals to show that case doesn't matter; only
  // `isActive` changes.
  const forEverybody = (isActive: boolean) =>
    TestBed.inject(LocalAppStateActions).setAdminOptions([
      new AdminOption({ name: 'toggle_new_scan', value: 'TRUE', isActive }),
    ]);
  const nextVisit = () => {
    service.cleanup();
    return service.showNewScanPage();
  };

  expect(await service.showNewScanPage()).toBe(false);
  optIn('True');
  // The guest has opted in by now, but the visit's first answer still stands.
  expect(await service.showNewScanPage()).toBe(false);
  expect(await nextVisit()).toBe(true);
  optIn('false');
  forEverybody(false);
  expect(await nextVisit()).toBe(false);
  forEverybody(true);
  // The guest's answer is still 'false' here, so the option alone decides.
  expect(await nextVisit()).toBe(true);
});
