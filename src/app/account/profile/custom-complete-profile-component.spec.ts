/*
 * Takes the complete-profile component, as a page, through one visit: a submit without a store, a
 * refused save, a successful one and a sign-out. The actions and the router are mocks, and the
 * steps build on each other, so their order matters.
 */
import { TestBed } from '@angular/core/testing';
import { ActivatedRoute, Router } from '@angular/router';
import { ModalController } from '@ionic/angular/modal-controller';
import { provideTranslateService } from '@ngx-translate/core';
import { BehaviorSubject } from 'rxjs';
import { DashboardService } from '../../core/flows/dashboard/dashboard-service';
import { User } from '../../core/models/guests/user';
import { PunchhUser } from '../../core/models/providers/punchh-user';
import { Restaurant } from '../../core/models/stores/restaurant';
import { SeoService } from '../../core/services/page/seo-service';
import { AppStateActions } from '../../core/state/actions/app-state-actions';
import { AppStateSelectors } from '../../core/state/app-state-selectors';
import { CustomCompleteProfileComponent } from './custom-complete-profile-component';

it('saves birthday and favourite store once, stays when they are refused, and leaves when the guest does', async () => {
  const updateUser = vi.fn().mockRejectedValueOnce({ error: { errors: { base: ['Not yet.'] } } });
  // Rejects each time: a store that can't be added must not keep the guest on the page.
  const addFavoriteLocation = vi.fn().mockRejectedValue(new Error());
  const openAlertModalWith = vi.fn();
  const navigateByUrl = vi.fn();
  const authentication = new BehaviorSubject<User | null>(new User());
  TestBed.configureTestingModule({
    providers: [
      provideTranslateService(),
      { provide: AppStateActions, useValue: { updateUser, addFavoriteLocation, openAlertModalWith } },
      {
        provide: AppStateSelectors,
        useValue: { authentication, snapshot: { punchhUser: new PunchhUser({ birthday: '2000-05-17' }) } },
      },
      { provide: DashboardService, useValue: {} },
      { provide: ModalController, useValue: {} },
      { provide: SeoService, useValue: {} },
      { provide: ActivatedRoute, useValue: {} },
      { provide: Router, useValue: { navigateByUrl } },
    ],
  });
  const dialog = TestBed.createComponent(CustomCompleteProfileComponent).componentInstance;
  // No ion-modal surrounds the component, so it takes itself for the page and listens for the
  // sign-out.
  dialog.ngOnInit();
  dialog.submitForm();
  expect(updateUser).not.toHaveBeenCalled(); // a store is missing

  // Store and control are set together, as choose() does it.
  dialog.favoriteLocation = new Restaurant({ id: 7, extref: '1234' });
  dialog.cpForm!.patchValue({ favLocation: '1234' });
  dialog.submitForm();
  await dialog.saving;
  // The birthday came from the profile and was not edited, so the refusal goes to an alert and not
  // below the field.
  expect(openAlertModalWith.mock.lastCall).toContain('Not yet.');
  expect(navigateByUrl).not.toHaveBeenCalled();

  dialog.submitForm();
  dialog.submitForm();
  await dialog.saving;
  // One refused call and one successful one; the doubled submit was dropped while the save was
  // running.
  expect(updateUser).toHaveBeenCalledTimes(2);
  expect(updateUser.mock.lastCall![0]).toMatchObject({ birthday: '2000-05-17', favouriteLocationExtrefs: '1234' });
  expect(addFavoriteLocation).toHaveBeenCalledWith(dialog.favoriteLocation);
  expect(navigateByUrl).toHaveBeenCalledExactlyOnceWith('/menu');

  // ionViewWillLeave has not been called, so the page still counts as shown and sends the guest to
  // the start.
  authentication.next(null);
  expect(navigateByUrl).toHaveBeenLastCalledWith('/');
});
