/*
 * Checks that the basket service passes the wanted time on to the state facade, and that a
 * rejection there reaches the caller.
 */
import { TestBed } from '@angular/core/testing';
import { TimeWanted } from '../models/basket/time-wanted';
import { AppStateActions } from '../state/actions/app-state-actions';
import { BasketService } from './basket-service';

it('asks for a time, and hands on a refusal', async () => {
  // The first call resolves and later ones reject, so the accepted request has to come first.
  const setTimeWanted = vi.fn().mockResolvedValueOnce(undefined).mockRejectedValue(new Error('closed'));
  TestBed.configureTestingModule({ providers: [{ provide: AppStateActions, useValue: { setTimeWanted } }] });
  const service = TestBed.inject(BasketService);
  const time = new TimeWanted();
  await service.timeWanted(time);
  expect(setTimeWanted).toHaveBeenCalledWith(time);
  await expect(service.timeWanted(time)).rejects.toThrow('closed');
});
