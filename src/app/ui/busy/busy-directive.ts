import {
  type ComponentRef,
  Directive,
  ElementRef,
  InjectionToken,
  Input,
  type OnChanges,
  type OnDestroy,
  type Type,
  ViewContainerRef,
  inject,
} from '@angular/core';
import { CustomDefaultBusyComponent } from './custom-default-busy-component';

/** What shows that a part of a page is busy: the brand's burger over the whole window, unless a page binds something else. */
export const BusyTemplate = new InjectionToken<Type<unknown>>('BusyTemplate', {
  providedIn: 'root',
  factory: () => CustomDefaultBusyComponent,
});

/**
 * Covers its element, or with the brand's overlay the window, while a promise is pending: `<section [appBusy]="loading">`. It stops taps but no keyboard, so what
 * places an order or moves money still guards itself against a second run.
 */
@Directive({ selector: '[appBusy]', host: { '[attr.aria-busy]': 'cover ? true : null', '[class.is-busy]': '!!cover' } })
export class BusyDirective implements OnChanges, OnDestroy {
  @Input({ required: true }) appBusy: Promise<unknown> | null | undefined;

  private readonly template = inject(BusyTemplate);
  private readonly views = inject(ViewContainerRef);
  private readonly host = inject<ElementRef<HTMLElement>>(ElementRef).nativeElement;
  protected cover: ComponentRef<unknown> | null = null;
  private hostWatch?: ResizeObserver;

  ngOnChanges(): void {
    const pending = this.appBusy;
    if (!pending) return this.uncover();
    if (!this.cover) this.cover = this.lay();
    const settled = (): void => {
      if (pending === this.appBusy) this.uncover();
    };
    pending.then(settled, settled); // who started the work reads its failure
  }

  ngOnDestroy(): void {
    this.uncover();
  }

  /** A page is a world of its own to fixed elements, so what covers header and tab bar too has to stand outside it. */
  private lay(): ComponentRef<unknown> {
    const cover = this.views.createComponent(this.template);
    const element: HTMLElement = cover.location.nativeElement;
    const app = cover.instance instanceof CustomDefaultBusyComponent && document.querySelector('ion-app');
    (app || this.host).appendChild(element);
    if (app) {
      // Only while its own element shows: the guest may go back meanwhile. It lies over its dialog, and below later alerts.
      element.style.display = 'none';
      this.hostWatch = new ResizeObserver(() => {
        element.style.display = this.host.getClientRects().length ? '' : 'none';
        element.style.zIndex = this.host.closest('ion-modal')?.style.zIndex ?? '';
      });
      this.hostWatch.observe(this.host);
    }
    return cover;
  }

  private uncover(): void {
    this.hostWatch?.disconnect();
    this.cover?.location.nativeElement.remove();
    this.cover?.destroy();
    this.cover = null;
  }
}
