import { NgComponentOutlet, NgTemplateOutlet } from '@angular/common';
import { Component } from '@angular/core';
import { IonContent } from '@ionic/angular/ion-content';
import { environment } from '../../../core/settings/environment';
import { CustomDefaultProductCardComponent } from '../../../menu/product-tile/custom-default-product-card-component';
import { CustomAlertComponent } from '../../../ui/alert/custom-alert-component';
import { CustomDefaultBusyComponent } from '../../../ui/busy/custom-default-busy-component';
import { DefaultBusyComponent } from '../../../ui/busy/default-busy-component';
import { CustomDropdownComponent } from '../../../ui/category-dropdown/custom-dropdown-component';
import { CustomWarningModalComponent } from '../../../ui/catering-warning/custom-warning-modal-component';
import { CustomFooterComponent } from '../../../ui/footer/custom-footer-component';
import { ShowFooterDirective } from '../../../ui/footer/show-footer-directive';
import { SvgIconComponent } from '../../../ui/icon/svg-icon-component';
import { PopoverComponent } from '../../../ui/popover/popover-component';
import { FormControl, ReactiveFormsModule } from '@angular/forms';
import { BusyDirective } from '../../../ui/busy/busy-directive';
import { ZipCodeDirective } from '../../../ui/directives/zip-code-directive';
import { CustomFormErrorComponent } from '../../../ui/form-error/custom-form-error-component';
import { PopoverService } from '../../../ui/popover/popover-service';
import { SiteLinks } from '../../../ui/site-links/site-links';
import { inject } from '@angular/core';
import { ReviewService } from '../../services/review/review-service';
import { AppReviewModalComponent } from '../../services/review/app-review-modal-component';
import { KioskKeyboardService } from '../../services/kiosk/kiosk-keyboard-service';
import { settingsStore } from '../../../core/settings/settings-store';
import { LayoutRightComponent } from '../../../ui/layout/layout-right-component';
import * as samples from './samples';

/** The style guide: every shared part in every state, side by side. Nothing on it does anything. */
@Component({
  selector: 'app-dev-ui-toolkit',
  imports: [LayoutRightComponent,ReactiveFormsModule, BusyDirective, ZipCodeDirective, CustomFormErrorComponent,
    CustomAlertComponent,
    CustomDefaultProductCardComponent,
    CustomDropdownComponent,
    CustomFooterComponent,
    CustomWarningModalComponent,
    DefaultBusyComponent,
    IonContent,
    NgComponentOutlet,
    NgTemplateOutlet,
    PopoverComponent,
    ShowFooterDirective,
    SvgIconComponent,
  ],
  templateUrl: './dev-ui-toolkit-component.html',
  styleUrl: './dev-ui-toolkit-component.scss',
})
export class DevUiToolkitComponent { zip = new FormControl(''); tmp?: Promise<unknown>; pop = inject(PopoverService); links = new SiteLinks(); review = inject(ReviewService); kk = inject(KioskKeyboardService); ask(b: boolean) { void this.review.createReviewModal(b ? AppReviewModalComponent : undefined); } kiosk() { settingsStore.useCustomKioskKeyboard = true; this.kk.initializeKioskKeyboard(); } lay = false; go() { this.tmp = new Promise(r=>setTimeout(r,5000)); }

  protected readonly environment = environment;
  protected readonly samples = samples;
  protected readonly brandBusy = CustomDefaultBusyComponent; // its element has the name of the platform's own
}
