import { Component } from '@angular/core';
import { TestBed } from '@angular/core/testing';
import { Router, provideRouter } from '@angular/router';
import { provideTranslateService } from '@ngx-translate/core';
import { AppStateActions } from '../../core/state/actions/app-state-actions';
import { provideAppStore } from '../../core/state/store/provide-app-store';
import { AppComponent } from './app-component';
import { provideInterfaceKit } from './interface-kit';
import { StartupQueue } from './startup-queue';

@Component({ template: '' })
class AnyPage {}

describe('AppComponent', () => {
  it('remembers the page before as the way back from signing in', async () => {
    vi.spyOn(console, 'log').mockImplementation(() => undefined);
    const remembered: string[] = [];
    TestBed.configureTestingModule({
      providers: [
        provideRouter([{ path: '**', component: AnyPage }]),
        provideInterfaceKit(),
        provideTranslateService(),
        provideAppStore(),
        {
          provide: StartupQueue,
          useValue: { deferStartupTask: () => undefined, markInitialInteractive: () => undefined },
        },
        { provide: AppStateActions, useValue: { setRedirect: (address: string) => remembered.push(address) } },
      ],
    });
    TestBed.createComponent(AppComponent);
    const router = TestBed.inject(Router);
    const way = ['/menu/burgers?x=1', '/account/login', '/oauth/callback?code=secret', '/order/my-bag', '/menu'];
    for (const address of way) await router.navigateByUrl(address);
    expect(remembered).toEqual(['/menu/burgers?x=1', '/order/my-bag']);
  });
});
