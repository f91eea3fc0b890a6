import { NgComponentOutlet, NgTemplateOutlet } from '@angular/common';
import { Component } from '@angular/core';
import { IonContent } from '@ionic/angular/ion-content';
import { environment } from '../../../core/settings/environment';
import { CustomDefaultProductCardComponent } from '../../../menu/product-tile/custom-default-product-card-component';
import { CustomQuantitySelectorComponent } from '../../../product/quantity/custom-quantity-selector-component';
import { CustomAlertComponent } from '../../../ui/alert/custom-alert-component';
import { CustomDefaultBusyComponent } from '../../../ui/busy/custom-default-busy-component';
import { DefaultBusyComponent } from '../../../ui/busy/default-busy-component';
import { CustomDropdownComponent } from '../../../ui/category-dropdown/custom-dropdown-component';
import { CustomWarningModalComponent } from '../../../ui/catering-warning/custom-warning-modal-component';
import { CustomFooterComponent } from '../../../ui/footer/custom-footer-component';
import { ShowFooterDirective } from '../../../ui/footer/show-footer-directive';
import { SvgIconComponent } from '../../../ui/icon/svg-icon-component';
import { PopoverComponent } from '../../../ui/popover/popover-component';
import * as samples from './samples';

/** The style guide: every shared part in every state, side by side. Nothing on it does anything. */
@Component({
  selector: 'app-dev-ui-toolkit',
  imports: [
    CustomAlertComponent,
    CustomDefaultProductCardComponent,
    CustomDropdownComponent,
    CustomFooterComponent,
    CustomQuantitySelectorComponent,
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
export class DevUiToolkitComponent {
  protected readonly environment = environment;
  protected readonly samples = samples;
  protected readonly brandBusy = CustomDefaultBusyComponent; // its element has the name of the platform's own
}
