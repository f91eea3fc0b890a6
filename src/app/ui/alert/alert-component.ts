import { Component } from '@angular/core';
import { ReactiveFormsModule } from '@angular/forms';
import { CmsDataDirective } from '../directives/cms-data-directive';
import { SvgIconComponent } from '../icon/svg-icon-component';
import { AlertModalBase } from './alert-modal-base';
import { AlertTextComponent } from './alert-text-component';

/** The plain alert of the platform, for a presenter that brings no body of its own. */
@Component({
  selector: 'app-alert',
  imports: [AlertTextComponent, CmsDataDirective, ReactiveFormsModule, SvgIconComponent],
  templateUrl: './alert-component.html',
  styleUrl: './alert-component.scss',
  host: { '[class.pi-day]': 'content.name === "pi-day"' },
})
export class AlertComponent extends AlertModalBase {}
