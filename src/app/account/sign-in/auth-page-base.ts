import { ChangeDetectorRef, Directive, type OnDestroy, inject } from '@angular/core';
import { Router } from '@angular/router';
import { AppStateSelectors } from '../../core/state/app-state-selectors';
import { SeoPageBase } from '../../ui/seo-page-base';
import { wayBack } from './way-back';

/** The pages of signing in and up: not for guests who are signed in, and each visit begins with an empty form. */
@Directive()
export abstract class AuthPageBase extends SeoPageBase implements OnDestroy {
  protected readonly appStateSelectors = inject(AppStateSelectors);
  protected readonly router = inject(Router);
  private readonly cd = inject(ChangeDetectorRef);

  showForm = false;

  override ionViewWillEnter(): void {
    const { authentication, redirect } = this.appStateSelectors.snapshot;
    if (authentication) {
      // Takes this page's place in the history, or going back would end here for good.
      void this.router.navigateByUrl(wayBack(redirect) ?? '/', { replaceUrl: true });
    }
    this.showForm = true;
    super.ionViewWillEnter();
  }

  /** Drawn once more, since the kit no longer does: the next page's fields have the same ids. */
  ionViewDidLeave(): void {
    this.showForm = false;
    this.cd.detectChanges();
  }

  ngOnDestroy(): void {
    this.showForm = false;
  }
}
