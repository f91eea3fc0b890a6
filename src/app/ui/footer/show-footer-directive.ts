import { Directive, Input, type OnChanges, TemplateRef, ViewContainerRef, inject } from '@angular/core';
import { Router } from '@angular/router';
import { Platform } from '@ionic/angular/platform';

/** Widest window that counts as a phone's. */
const NARROW = 1024;

/**
 * Draws a page's footer where there is room for one: `<app-custom-footer *appShowFooter="environment.showComponentFooter" />`.
 * On phones, where the tab bar leads on, only signing in and up have it.
 */
@Directive({ selector: '[appShowFooter]', host: { '(window:resize)': 'onResize()' } })
export class ShowFooterDirective implements OnChanges {
  @Input({ required: true }) appShowFooter: boolean | undefined;
  /** "OR" draws it when the page or the device wants it; anything else needs both. */
  @Input() appShowFooterLogicOperator = 'AND';

  private readonly template = inject<TemplateRef<unknown>>(TemplateRef);
  private readonly views = inject(ViewContainerRef);
  private readonly router = inject(Router);
  private readonly platform = inject(Platform);

  ngOnChanges(): void {
    this.onResize();
  }

  checkIfFooterVisible(): boolean {
    const isPhone = this.platform.is('ios') || this.platform.is('android') || window.innerWidth <= NARROW;
    return !isPhone || ['/account/signup', '/account/login'].includes(this.router.url);
  }

  onResize(): void {
    const [page, device] = [!!this.appShowFooter, this.checkIfFooterVisible()];
    const shows = this.appShowFooterLogicOperator === 'OR' ? page || device : page && device;
    if (!shows) this.views.clear();
    else if (!this.views.length) this.views.createEmbeddedView(this.template);
  }
}
