/*
 * Checks that going back in the browser dismisses the dialog without a result, and that a
 * destroyed dialog no longer reacts. `dismiss` rejects throughout, so the first await also needs
 * the error to be swallowed.
 */
import { TestBed } from '@angular/core/testing';
import { ModalController } from '@ionic/angular/modal-controller';
import { ConfirmDeliveryComponent } from './confirm-delivery-component';

it('closes without an answer when the guest goes back in the browser, but only while it is open', async () => {
  const dismiss = vi.fn().mockRejectedValue(new Error('closed already'));
  TestBed.configureTestingModule({ providers: [{ provide: ModalController, useValue: { dismiss } }] });
  const fixture = TestBed.createComponent(ConfirmDeliveryComponent);
  await fixture.componentInstance.dismissModal(true);
  window.dispatchEvent(new PopStateEvent('popstate'));
  fixture.destroy();
  window.dispatchEvent(new PopStateEvent('popstate'));
  // The answer, then the first popstate; the one after `destroy` adds no call.
  expect(dismiss.mock.calls).toEqual([[true], [undefined]]);
});
