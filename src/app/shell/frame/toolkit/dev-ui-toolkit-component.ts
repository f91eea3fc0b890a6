import { NgTemplateOutlet } from '@angular/common';
import { Component } from '@angular/core';
import { IonContent } from '@ionic/angular/ion-content';
import { environment } from '../../../core/settings/environment';
import { CustomAlertComponent } from '../../../ui/alert/custom-alert-component';
import { DefaultBusyComponent } from '../../../ui/busy/default-busy-component';
import { CustomWarningModalComponent } from '../../../ui/catering-warning/custom-warning-modal-component';
import { SvgIconComponent } from '../../../ui/icon/svg-icon-component';
import { PopoverComponent } from '../../../ui/popover/popover-component';
import * as samples from './samples';

/** The style guide: every shared part in every state, side by side. Nothing on it does anything. */
@Component({
  selector: 'app-dev-ui-toolkit',
  imports: [
    CustomAlertComponent,
    CustomWarningModalComponent,
    DefaultBusyComponent,
    IonContent,
    NgTemplateOutlet,
    PopoverComponent,
    SvgIconComponent,
  ],
  templateUrl: './dev-ui-toolkit-component.html',
  styleUrl: './dev-ui-toolkit-component.scss',
})
export class DevUiToolkitComponent {
  protected readonly environment = environment;
  protected readonly samples = samples;
}
