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
import { AppStateSelectors } from '../../state/app-state-selectors';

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
  }

  private get stack(): Stack {
    return this['stackCtrl'];
  }

  /** Pages fill themselves in their enter step. Left to the next change detection, each would show empty for a frame. */
  private drawPage(): void {
    this.ngZone.run(() => this.stack.getActiveView()?.ref.changeDetectorRef.detectChanges());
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
