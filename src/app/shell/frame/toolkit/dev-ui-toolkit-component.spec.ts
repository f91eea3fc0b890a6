/*
 * Renders the whole toolkit page with test providers, then works with the category dropdown found
 * on it: which options it offers and what it reports when one is chosen.
 */
import { TestBed } from '@angular/core/testing';
import { By } from '@angular/platform-browser';
import { provideRouter } from '@angular/router';
import { facadeProviders } from '../../../../testing/facade-providers';
import { QuorvaMapProvider } from '../../../core/contracts/tokens';
import { Category } from '../../../core/models/menu/category';
import { CustomDropdownComponent } from '../../../ui/category-dropdown/custom-dropdown-component';
import { provideInterfaceKit } from '../../start/interface-kit';
import { DevUiToolkitComponent } from './dev-ui-toolkit-component';

it('shows the shared parts, and in its dropdown the categories but not the cutlery', () => {
  // Asking for a map fails here, so the page has to render without one.
  const map = { provide: QuorvaMapProvider, useValue: () => Promise.reject(new Error('no map')) };
  TestBed.configureTestingModule({ providers: [facadeProviders, provideInterfaceKit(), provideRouter([]), map] });
  const fixture = TestBed.createComponent(DevUiToolkitComponent);
  fixture.detectChanges();

  const { componentInstance, nativeElement } = fixture.debugElement.query(By.directive(CustomDropdownComponent));
  const dropdown: CustomDropdownComponent = componentInstance;
  const drinks = new Category({ name: 'Drinks' });
  // The metadata entry "display: hidden" is what keeps a category out of the options; "All
  // Categories" is added by the dropdown itself.
  dropdown.categories = [drinks, new Category({ name: 'Cutlery', metadata: [{ key: 'display', value: 'hidden' }] })];
  fixture.detectChanges();
  const options = Array.from<HTMLElement>(nativeElement.querySelectorAll('ion-select-option'));
  expect(options.map(({ textContent }) => textContent)).toEqual(['All Categories', 'Drinks']);

  const chosen: unknown[] = [];
  dropdown.ionChangeHandler.subscribe((category) => chosen.push(category));
  const select: HTMLIonSelectElement = nativeElement.querySelector('ion-select');
  // The event is sent by hand, as setting the value from code is no choice by a user. The null
  // must arrive as null and not be dropped.
  for (const value of [drinks, null]) {
    select.value = value;
    select.dispatchEvent(new CustomEvent('ionChange', { detail: { value } }));
  }
  expect(chosen).toEqual([drinks, null]);
});
