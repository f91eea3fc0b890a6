/*
 * Draws the categories that its opener passes in, marks the active one, and navigates to the
 * pressed one below `basePath`. It can't close itself: it emits `dismiss`, on the close button and
 * after a navigation, and the opener has to act on it.
 */
import { Component, EventEmitter, Input, inject } from '@angular/core';
import { Router } from '@angular/router';
import type { Category } from '../../core/models/menu/category';
import { SvgIconComponent } from '../../ui/icon/svg-icon-component';

/** Every category of the menu as a button. */
@Component({
  selector: 'app-categories-all-modal',
  imports: [SvgIconComponent],
  template: `
    <button type="button" class="close" aria-label="Close" (click)="dismiss.emit()"><svg type="close-16"></svg></button>
    <h2>All Categories</h2>
    @if (showMenuLink) {
      <hr />
      <button type="button" class="btn--text-link" (click)="routeBack.emit()">View full menu</button>
    }
    <ul>
      @for (category of categories; track category.id) {
        <li>
          <button
            type="button"
            class="category"
            [class.active]="category.id === activeCategory?.id"
            [attr.aria-current]="category.id === activeCategory?.id || null"
            (click)="goToCategory(category.slug)"
          >
            {{ category.name }}
          </button>
        </li>
      }
    </ul>
  `,
  styleUrl: './categories-all-modal-component.scss',
})
export class CategoriesAllModalComponent {
  /**
   * Compared by id, so a copy of the category is marked as well.
   */
  @Input() activeCategory?: Category;
  @Input() categories: Category[] = [];
  @Input() showMenuLink = true;
  /**
   * Without a slash at the end, as the slug is joined with one: `/menu` and `burgers` give
   * `/menu/burgers`.
   */
  @Input() basePath = '/menu';
  // A dialog hands its emitters in: nobody can listen to its outputs.
  /** The guest wants the whole menu. */
  @Input() routeBack = new EventEmitter<void>();
  @Input() dismiss = new EventEmitter<void>();

  private readonly router = inject(Router);

  /**
   * The dialog stays until the router has settled, so the new page is there when it closes.
   */
  async goToCategory(slug: string | undefined): Promise<void> {
    await this.router.navigateByUrl(`${this.basePath}/${slug}`);
    this.dismiss.emit();
  }
}
