/*
 * Asks in a dialog which stores a list should show and hands the choice back as the dialog's
 * result. The inputs carry the filters in force; they seed a form once at the start, and applying
 * it returns all four values, while closing returns none.
 */
import { Component, Input, type OnInit, inject } from '@angular/core';
import { FormControl, FormGroup, ReactiveFormsModule } from '@angular/forms';
import { ModalController } from '@ionic/angular/modal-controller';
import { DialogHeadComponent } from '../../ui/dialog/dialog-head-component';
import { SvgIconComponent } from '../../ui/icon/svg-icon-component';

/** What the stores of a list must offer. */
export interface LocationFilters {
  openNow: boolean;
  inStore: boolean;
  driveThru: boolean;
  curbside: boolean;
}

/** Narrows a list of stores. Guests choose by opening hours alone; the other filters come back as they were. */
@Component({
  selector: 'custom-location-filter',
  imports: [DialogHeadComponent, ReactiveFormsModule, SvgIconComponent],
  template: `
    <app-dialog-head headingId="location-filter-title" heading="Filter Locations" (closed)="dismissModal()" />
    @if (filterForm) {
      <form class="dialog-body" aria-label="Filter locations form" [formGroup]="filterForm" (ngSubmit)="applyFilter()">
        <h3 class="h5">Store hours</h3>
        <label class="check">
          <input type="checkbox" class="sr-only" formControlName="openNow" />
          <span><svg type="32-checkmark"></svg></span>
          <svg type="nav-home"></svg>
          Open Now
        </label>
        <button type="submit" class="btn--primary">Apply</button>
      </form>
    }
  `,
  styles: `
    h3,
    .check {
      text-align: left;
      font-size: var(--text-p2);
    }
  `,
  host: { class: 'dialog' },
})
export class CustomLocationFilterComponent implements OnInit, Partial<LocationFilters> {
  private readonly modalController = inject(ModalController);

  @Input() openNow = false;
  @Input() inStore = false;
  @Input() driveThru = false;
  @Input() curbside = false;

  /**
   * Null until `ngOnInit`, which the template checks. The mapped type asks for one control per
   * filter, so a filter added to `LocationFilters` won't compile until the form has it.
   */
  filterForm: FormGroup<{ [Name in keyof LocationFilters]: FormControl<boolean> }> | null = null;

  ngOnInit(): void {
    // A filter passed as undefined becomes false, so the form starts with booleans only.
    const control = (value?: boolean) => new FormControl(!!value, { nonNullable: true });
    this.filterForm = new FormGroup({
      openNow: control(this.openNow),
      inStore: control(this.inStore),
      driveThru: control(this.driveThru),
      curbside: control(this.curbside),
    });
  }

  applyFilter(): void {
    // The raw value holds even those filters that have no checkbox: opened with only `driveThru`
    // true, ticking Open Now returns `openNow` and `driveThru` true, the other two false.
    void this.dismissModal(this.filterForm?.getRawValue());
  }

  /** Without a result, the list stays as it is. */
  async dismissModal(result?: LocationFilters): Promise<void> {
    await this.modalController.dismiss(result).catch(() => false); // it is closed already
  }
}
