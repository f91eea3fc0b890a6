import { Location } from '@angular/common';
import {
  ChangeDetectionStrategy,
  type ComponentRef,
  Component,
  ElementRef,
  HostAttributeToken,
  NgZone,
  ViewChild,
  ViewContainerRef,
  inject,
} from '@angular/core';
import { takeUntilDestroyed } from '@angular/core/rxjs-interop';
import { ActivatedRoute, Router } from '@angular/router';
import { IonRouterOutlet as RouterOutletBase } from '@ionic/angular/common/directives/navigation/router-outlet';
import { defineCustomElement } from '@ionic/core/components/ion-router-outlet.js';
import { skip } from 'rxjs';
import { AppStateSelectors } from '../../state/app-state-selectors';
import { focusPageHeading } from '../page/page-heading';
import { PaintService } from '../page/paint-service';

interface View {
  ref: ComponentRef<unknown>;
  unlistenEvents(): void;
}

/** What the kit keeps to itself of the pages that wait behind the one in view. */
interface Stack {
  views: View[];
  getActiveView(): View | undefined;
  hasRunningTask(): boolean;
}

/**
 * The interface kit's outlet without the form controls that come with the kit's own class. No page that a guest has used
 * waits in its stack for the next one, with their points, their order or what they typed.
 */
@Component({
  selector: 'ion-router-outlet',
  changeDetection: ChangeDetectionStrategy.Eager, // pages are drawn within this view
  template: '<ng-container #outletContent><ng-content /></ng-container>',
})
export class IonRouterOutlet extends RouterOutletBase {
  // Static: else the first page would stand beside the outlet, not in it.
  @ViewChild('outletContent', { read: ViewContainerRef, static: true }) outletContent!: ViewContainerRef;

  private readonly ngZone = inject(NgZone);
  private readonly paintService = inject(PaintService);
  private formerPages = new Set<unknown>();

  constructor() {
    defineCustomElement();
    const attribute = (name: string) => inject(new HostAttributeToken(name), { optional: true }) ?? '';
    super(
      attribute('name'),
      attribute('tabs'),
      inject(Location),
      inject<ElementRef<HTMLIonRouterOutletElement>>(ElementRef),
      inject(Router),
      inject(NgZone),
      inject(ActivatedRoute),
      inject(IonRouterOutlet, { optional: true, skipSelf: true }) ?? undefined,
    );
    inject(AppStateSelectors)
      .guestChanged.pipe(takeUntilDestroyed())
      .subscribe(() => {
        this.formerPages = new Set(this.stack.views);
        this.dropFormerPages();
      });
    this.stackDidChange.subscribe(() => this.dropFormerPages());
    this.ngZone.runOutsideAngular(() =>
      this.nativeEl.addEventListener('ionViewWillEnter', () => queueMicrotask(() => this.drawPage()), true),
    );
    let pressed: Element | null;
    this.stackWillChange.subscribe(() => (pressed = document.activeElement));
    this.stackDidChange
      .pipe(skip(1)) // a visit begins where the browser puts it
      .subscribe(() => this.ngZone.runOutsideAngular(() => void this.beginAtHeading(pressed)));
  }

  private get stack(): Stack {
    return this['stackCtrl'];
  }

  private get pageInView(): Element | undefined {
    return this.stack.getActiveView()?.ref.location.nativeElement;
  }

  /** Pages fill themselves in their enter step. Left to the next change detection, each would show empty for a frame. */
  private drawPage(): void {
    this.ngZone.run(() => this.stack.getActiveView()?.ref.changeDetectorRef.detectChanges());
  }

  /**
   * What the guest has pressed is gone with its page, or stands in the frame; what else has the focus by now keeps it.
   * Only once the page is painted, which then isn't laid out twice, and after the menu has given the focus back to a tile.
   * Some pages get their heading later.
   */
  private async beginAtHeading(pressed: Element | null): Promise<void> {
    await this.paintService.painted();
    const page = this.pageInView;
    const focused = document.activeElement;
    if (!page || page.contains(focused) || (focused !== document.body && focused !== pressed)) return;
    const hasBegun = () => page !== this.pageInView || focused !== document.activeElement || focusPageHeading();
    if (hasBegun()) return;
    const loading = new MutationObserver(() => hasBegun() && loading.disconnect());
    loading.observe(page, { childList: true, subtree: true });
  }

  /** The page in view, and one that is still sliding away, go after the next change of page. */
  private dropFormerPages(): void {
    const { stack } = this;
    if (stack.hasRunningTask()) return;
    for (const view of stack.views) {
      if (view === stack.getActiveView() || !this.formerPages.delete(view)) continue;
      stack.views = stack.views.filter((other) => other !== view);
      this.ngZone.run(() => view.ref.destroy());
      view.unlistenEvents();
    }
  }
}
