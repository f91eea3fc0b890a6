import { NgTemplateOutlet } from '@angular/common';
import { Component, Input, type TemplateRef } from '@angular/core';
import { TranslatePipe } from '@ngx-translate/core';
import { SiwaButtonBase } from './siwa-button-base';

@Component({
  selector: 'core-siwa-button',
  imports: [NgTemplateOutlet, TranslatePipe],
  templateUrl: './siwa-button-component.html',
  styleUrl: './siwa-button-component.scss',
})
export class SiwaButtonComponent extends SiwaButtonBase {
  /** A logo in place of the usual one. */
  @Input() iconRef?: TemplateRef<unknown>;
}
