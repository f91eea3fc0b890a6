import {
  ChangeDetectionStrategy,
  ChangeDetectorRef,
  Component,
  EventEmitter,
  Input,
  type OnChanges,
  Output,
  inject,
} from '@angular/core';
import { takeUntilDestroyed } from '@angular/core/rxjs-interop';
import { TranslatePipe } from '@ngx-translate/core';
import type { Product } from '../../core/models/menu/product';
import type { Restaurant } from '../../core/models/stores/restaurant';
import { settingsStore } from '../../core/settings/settings-store';
import { AppStateSelectors } from '../../core/state/app-state-selectors';
import { QuickOrderComponent } from '../../orders/quick-order/quick-order-component';
import { MenuPictureDirective } from '../../ui/directives/menu-picture-directive';
import { CustomFooterComponent } from '../../ui/footer/custom-footer-component';
import { ShowFooterDirective } from '../../ui/footer/show-footer-directive';
import { CATERING } from '../categories/category-navigation';
import { CustomDefaultProductCardComponent } from '../../product/tile/custom-default-product-card-component';
import { CateringNoteComponent } from './catering-note-component';
import type { MenuSection } from './menu-section';

/**
 * The menu as both menu pages show it: heading, category bar, and a list of tiles for each category. What stands inside the
 * element goes above the menu, on wide windows what is marked with `wide`.
 */
@Component({
  selector: 'app-menu-screen',
  imports: [
    MenuPictureDirective,
    CateringNoteComponent,
    CustomDefaultProductCardComponent,
    CustomFooterComponent,
    QuickOrderComponent,
    ShowFooterDirective,
    TranslatePipe,
  ],
  templateUrl: './menu-screen-component.html',
  styleUrl: './menu-screen-component.scss',
  changeDetection: ChangeDetectionStrategy.OnPush,
})
export class MenuScreenComponent implements OnChanges {
  private readonly cd = inject(ChangeDetectorRef);

  /** Null while the menu is on its way: then its outlines show. */
  @Input({ required: true }) sections: MenuSection[] | null = null;
  /** The sections with their tiles; by default all that the category bar names. */
  @Input() shown: MenuSection[] | null = null;
  /** The page is that of one category, whose tiles stand without a heading. */
  @Input() alone = false;
  @Input() selectedSlug: string | null = null;
  @Input() imagePath: string | undefined;
  @Input() store: Restaurant | null = null;
  @Input() isGlobalMenu = false;
  @Input() isCateringMenu = false;
  /** The page has come into view. */
  @Input() entered = false;

  /** A slug of the category bar. */
  @Output() readonly categoryClick = new EventEmitter<string>();
  /** Says whether the guest pressed the promotion at the foot of the menu or the note beside it. */
  @Output() readonly openCatering = new EventEmitter<'promotion' | 'note'>();

  /** The guest may be about to open this product. */
  @Output() readonly pointAt = new EventEmitter<Product>();

  protected isSignedIn = false;
  /** The panel with the guest's last orders stands below the heading. */
  protected usesQuickOrder = false;
  protected readonly catering = CATERING;
  protected readonly settings = settingsStore;
  protected readonly isWide = matchMedia('(min-width: 1024px)').matches;
  /** The first category fills a screen. Guests see it before the others are drawn. */
  protected isWhole = false;

  constructor() {
    const { authentication } = inject(AppStateSelectors);
    authentication.pipe(takeUntilDestroyed()).subscribe((guest) => {
      this.isSignedIn = !!guest;
      this.cd.markForCheck();
    });
  }

  ngOnChanges(): void {
    if (this.isWhole || !this.entered || !this.sections?.length) return;
    requestAnimationFrame(() =>
      setTimeout(() => {
        this.isWhole = true;
        this.cd.markForCheck();
      }),
    );
  }

  protected setQuickOrderFlag(shows: boolean): void {
    this.usesQuickOrder = shows;
  }

  /** Begins the ids of this screen: the pages of both menus can stand in the document together. */
  protected get name(): string {
    return this.isGlobalMenu ? 'global-menu' : 'menu';
  }

  protected headingId(slug: string): string {
    return `${slug}${this.isGlobalMenu ? '_global-menu' : ''}_header_zone`;
  }

  protected get drawn(): MenuSection[] {
    const sections = this.shown ?? this.sections ?? [];
    return this.isWhole ? sections : sections.slice(0, 1);
  }

  /** The way to the catering site. */
  protected get offersCatering(): boolean {
    return !this.isCateringMenu && !this.settings.isKiosk;
  }
}
