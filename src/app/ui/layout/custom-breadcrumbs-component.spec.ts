/*
 * Runs the breadcrumb component under a real router, so its crumbs come from activated route
 * snapshots and not from a mocked route.
 */
import { TestBed } from '@angular/core/testing';
import { provideRouter } from '@angular/router';
import { RouterTestingHarness } from '@angular/router/testing';
import { CustomBreadcrumbsComponent } from './custom-breadcrumbs-component';

it('leads back along the routes that have a name, and ends with the present page', async () => {
  const component = CustomBreadcrumbsComponent;
  TestBed.configureTestingModule({
    providers: [
      provideRouter([
        {
          path: 'menu',
          data: { breadcrumb: 'Menu' },
          children: [{ path: 'burgers/:id', component, data: { breadcrumb: 'Burgers' } }],
        },
        { path: 'bag', component },
      ]),
    ],
  });
  // The parent route has no component of its own, yet its name still makes the first crumb.
  const harness = await RouterTestingHarness.create('/menu/burgers/7');
  const page = harness.fixture.nativeElement as HTMLElement;
  expect(page.querySelector('a')?.getAttribute('href')).toBe('/menu');
  expect(page.querySelector('[aria-current=page]')?.textContent).toBe('Burgers');
  // The bag route has no breadcrumb in its data, so the list stays empty and the nav element isn't
  // drawn.
  await harness.navigateByUrl('/bag');
  expect(page.textContent?.trim()).toBe('');
});
