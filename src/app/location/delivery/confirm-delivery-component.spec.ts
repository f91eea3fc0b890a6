/*
 * Checks that `dismissModal` passes the answer on and still resolves when the modal controller
 * rejects.
 */
import { TestBed } from '@angular/core/testing';
import { ModalController } from '@ionic/angular/modal-controller';
import { ConfirmDeliveryComponent } from './confirm-delivery-component';

it('answers the question, also when it is closed already', async () => {
  // Succeeds for the first call and rejects from then on, as for a dialog that is gone.
  const dismiss = vi.fn().mockResolvedValueOnce(true).mockRejectedValue(new Error('overlay does not exist'));
  TestBed.configureTestingModule({ providers: [{ provide: ModalController, useValue: { dismiss } }] });
  const { componentInstance: question } = TestBed.createComponent(ConfirmDeliveryComponent);
  await question.dismissModal(true);
  expect(dismiss).toHaveBeenCalledWith(true);
  await expect(question.dismissModal()).resolves.toBeUndefined();
});
