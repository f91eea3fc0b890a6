import { Directive, ElementRef, type OnDestroy, type OnInit, inject } from '@angular/core';

/**
 * A column that stays in view beside a longer one. One that is taller than the window scrolls until its foot shows, and stays
 * then: that is where the button stands.
 */
@Directive({
  selector: '[appStickyColumn]',
  host: { '[style.position]': "'sticky'", '[style.align-self]': "'start'" },
})
export class StickyColumnDirective implements OnInit, OnDestroy {
  private readonly host: HTMLElement = inject(ElementRef).nativeElement;
  private readonly sizes = new ResizeObserver(() => {
    this.host.style.top = `min(28px, 100% - ${this.host.offsetHeight + 24}px)`;
  });

  ngOnInit(): void {
    this.sizes.observe(this.host);
  }

  ngOnDestroy(): void {
    this.sizes.disconnect();
  }
}
