import { Component } from '@angular/core';
import { RouterLink } from '@angular/router';
import { IonContent } from '@ionic/angular/ion-content';
import { CustomFooterComponent } from '../../../ui/footer/custom-footer-component';
import { ShowFooterDirective } from '../../../ui/footer/show-footer-directive';
import { SeoPageBase } from '../../../ui/seo-page-base';

/** For an address that leads nowhere. */
@Component({
  selector: 'app-custom-default-not-found',
  imports: [CustomFooterComponent, IonContent, RouterLink, ShowFooterDirective],
  templateUrl: './custom-default-not-found-component.html',
  styleUrl: './custom-default-not-found-component.scss',
})
export class CustomDefaultNotFoundComponent extends SeoPageBase {}
