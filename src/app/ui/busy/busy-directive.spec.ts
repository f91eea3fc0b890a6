/*
 * Binds one pending promise to `appBusy`, replaces it with a second and rejects them in turn, to
 * show that a single cover follows the latest promise.
 */
import { Component } from '@angular/core';
import { TestBed } from '@angular/core/testing';
import { provideTranslateService } from '@ngx-translate/core';
import { BusyDirective } from './busy-directive';

@Component({ imports: [BusyDirective], template: '<section [appBusy]="work"></section>' })
class Page {
  work?: Promise<unknown>;
}

it('covers a part of a page until its latest work is done, or has failed', async () => {
  TestBed.configureTestingModule({ providers: [provideTranslateService({ lang: 'en' })] });
  const fixture = TestBed.createComponent(Page);
  const covered = () => fixture.nativeElement.querySelectorAll('section > default-busy [role=status]').length;
  // Starts new work and returns the function that makes it fail; a promise runs its executor at
  // once, so `fail` is set by then.
  const start = () => {
    let fail!: (failure: Error) => void;
    fixture.componentInstance.work = new Promise((_, reject) => (fail = reject));
    fixture.changeDetectorRef.markForCheck();
    fixture.detectChanges();
    return fail;
  };
  const failFirst = start();
  const failSecond = start();
  expect(covered()).toBe(1);
  failFirst(new Error('too slow'));
  // Gives handlers of the first failure a turn; the cover must outlast them.
  await Promise.resolve();
  expect(covered()).toBe(1);
  failSecond(new Error('offline'));
  await vi.waitFor(() => expect(covered()).toBe(0));
});
