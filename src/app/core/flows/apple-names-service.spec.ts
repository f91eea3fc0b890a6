/*
 * Checks that names kept at an Apple sign-in return to the same account when one goes blank, and
 * that nothing is sent otherwise. The state is a plain variable behind a getter, and updates land
 * in an array.
 */
import { TestBed } from '@angular/core/testing';
import { AppStateActions } from '../state/actions/app-state-actions';
import { AppStateSelectors } from '../state/app-state-selectors';
import { AppleNamesService } from './apple-names-service';

describe('AppleNamesService', () => {
  const ann = { userguid: 'a', firstName: 'Ann', firstname: 'Ann', lastName: 'Lee', lastname: 'Lee' };
  // Read through the getter at each access, so a test can swap the guest after the service exists.
  let authentication: Record<string, unknown> | null;
  let sent: any[];
  let service: AppleNamesService;

  beforeEach(() => {
    // Kept names outlive a test in the browser's storage, so each one starts empty.
    localStorage.clear();
    sent = [];
    authentication = ann;
    TestBed.configureTestingModule({
      providers: [
        { provide: AppStateActions, useValue: { updateUser: async (user: object) => sent.push(user) } },
        {
          provide: AppStateSelectors,
          useValue: {
            get snapshot() {
              return { authentication };
            },
          },
        },
      ],
    });
    service = TestBed.inject(AppleNamesService);
    // Stores Ann's names under guid 'a' before each test.
    service.keepNames();
  });

  it('gives a blank name back to the account it came from, in every place', async () => {
    // One blank `last_name` is enough to trigger the repair, although the outer record still says
    // 'Lee'.
    authentication = {
      ...ann,
      idpProfile: { firstName: 'Ann' },
      loyaltyProfile: { first_name: 'Ann', last_name: ' ' },
    };
    await service.checkNameForBlank();
    const names = { firstName: 'Ann', firstname: 'Ann', lastName: 'Lee', lastname: 'Lee' };
    expect(sent).toEqual([
      { userguid: 'a', ...names, idpProfile: names, loyaltyProfile: { first_name: 'Ann', last_name: 'Lee' } },
    ]);
    // The state's own record must stay untouched, as the repair works on copies.
    expect(authentication['loyaltyProfile']).toEqual({ first_name: 'Ann', last_name: ' ' });
  });

  it.each([
    ['another guest', { userguid: 'b', firstName: 'Bo', lastName: '' }, null],
    ['whole names', ann, null],
    ['a damaged record', { ...ann, lastName: '' }, '{'],
    ['an empty kept name', { ...ann, lastName: '' }, JSON.stringify({ ...ann, lastName: '' })],
  ])('sends nothing for %s', async (_, user, stored) => {
    // Replaces what `keepNames` stored; with null, Ann's names stay.
    if (stored) localStorage.setItem('appleUser', stored);
    authentication = user;
    await service.checkNameForBlank();
    expect(sent).toEqual([]);
  });
});
