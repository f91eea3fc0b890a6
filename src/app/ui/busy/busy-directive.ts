import {
  type ComponentRef,
  Directive,
  ElementRef,
  InjectionToken,
  Input,
  type OnChanges,
  type Type,
  ViewContainerRef,
  inject,
} from '@angular/core';
import { CustomDefaultBusyComponent } from './custom-default-busy-component';

/** What covers a busy part of a page: the brand's burger, unless a page binds something else. */
export const BusyTemplate = new InjectionToken<Type<unknown>>('BusyTemplate', {
  providedIn: 'root',
  factory: () => CustomDefaultBusyComponent,
});

/**
 * Covers its element while a promise is pending: `<section [appBusy]="loading">`. It stops taps but no keyboard, so what
 * places an order or moves money still guards itself against a second run.
 */
@Directive({ selector: '[appBusy]', host: { '[attr.aria-busy]': 'cover ? true : null', '[class.is-busy]': '!!cover' } })
export class BusyDirective implements OnChanges {
  @Input({ required: true }) appBusy: Promise<unknown> | null | undefined;

  private readonly template = inject(BusyTemplate);
  private readonly views = inject(ViewContainerRef);
  private readonly host = inject<ElementRef<HTMLElement>>(ElementRef).nativeElement;
  protected cover: ComponentRef<unknown> | null = null;

  ngOnChanges(): void {
    const pending = this.appBusy;
    if (!pending) return this.uncover();
    this.cover ??= this.views.createComponent(this.template);
    this.host.appendChild(this.cover.location.nativeElement);
    const settled = (): void => {
      if (pending === this.appBusy) this.uncover();
    };
    pending.then(settled, settled); // who started the work reads its failure
  }

  private uncover(): void {
    this.cover?.destroy();
    this.cover = null;
  }
}
