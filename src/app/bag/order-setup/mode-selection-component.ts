import { Component } from '@angular/core';
import { ModeSelectionBase } from './mode-selection-base';

/** Draws nothing: what the guest sees is the brand's. */
@Component({ selector: 'app-mode-selection', template: '' })
export class ModeSelectionComponent extends ModeSelectionBase {}
