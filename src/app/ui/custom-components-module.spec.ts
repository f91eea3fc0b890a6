/*
 * Renders the same busy section with three sets of imports and checks whose sign covers it. The
 * pages differ in their modules alone, so the sign found shows which provider of `BusyTemplate`
 * won.
 */
import { Component } from '@angular/core';
import { TestBed } from '@angular/core/testing';
import { provideTranslateService } from '@ngx-translate/core';
import { CoreSharedModule } from './core-shared-module';
import { CustomComponentsModule } from './custom-components-module';
import { CustomSharedModule } from './custom-shared-module';

const template = '<section [appBusy]="work"></section>';

@Component({ imports: [CoreSharedModule], template })
class CorePage {
  /**
   * Never settles, so the cover is still there when the test looks for it.
   */
  readonly work = new Promise(() => undefined);
}

@Component({ imports: [CustomComponentsModule], template })
class BrandPage extends CorePage {}

@Component({ imports: [CustomSharedModule], template })
class SharedPage extends CorePage {}

it.each([
  ['platform', CorePage, 'sign'],
  ['brand', BrandPage, 'c-busy-loader'],
  ['brand and platform', SharedPage, 'c-busy-loader'],
])('a page that imports the parts of the %s gets their sign of work', (_, page, sign) => {
  TestBed.configureTestingModule({ providers: [provideTranslateService({ lang: 'en' })] });
  const fixture = TestBed.createComponent<CorePage>(page);
  fixture.detectChanges();
  // Collects every sign, not just the first, so a second cover would fail the test as well. The
  // brand's cover is found inside the page because it moves out only where there is an `ion-app`.
  const signs = [...fixture.nativeElement.querySelectorAll('[role=status]')].map(({ className }) => className);
  expect(signs).toEqual([sign]);
});
