import { Component } from '@angular/core';
import { RouterLink } from '@angular/router';
import { IonContent } from '@ionic/angular/ion-content';
import { SeoPageBase } from '../../../ui/seo-page-base';

/** For an address that leads nowhere. */
@Component({
  selector: 'app-custom-default-not-found',
  imports: [IonContent, RouterLink],
  templateUrl: './custom-default-not-found-component.html',
  styleUrl: './custom-default-not-found-component.scss',
})
export class CustomDefaultNotFoundComponent extends SeoPageBase {}
