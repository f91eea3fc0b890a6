/*
 * Frames the sign-up form as a page, with the form in the right-hand layout and the footer below
 * it. AuthPageBase supplies showForm and environment, and the class adds nothing of its own. While
 * showForm is false the form is destroyed rather than hidden, so its entries are gone when it
 * returns.
 */
import { Component } from '@angular/core';
import { IonContent } from '@ionic/angular/ion-content';
import { CustomFooterComponent } from '../../ui/footer/custom-footer-component';
import { ShowFooterDirective } from '../../ui/footer/show-footer-directive';
import { LayoutRightComponent } from '../../ui/layout/layout-right-component';
import { AuthPageBase } from '../sign-in/auth-page-base';
import { CustomSignUpComponent } from './custom-sign-up-component';

@Component({
  selector: 'app-custom-sign-up-page',
  imports: [CustomFooterComponent, CustomSignUpComponent, IonContent, LayoutRightComponent, ShowFooterDirective],
  template: `
    <ion-content [class.app-mode]="environment.isMobileApp">
      <div id="sign-up-page" class="place">
        <app-layout-right>
          @if (showForm) {
            <app-custom-sign-up />
          }
        </app-layout-right>
      </div>
      <app-custom-footer *appShowFooter="environment.showComponentFooter" />
    </ion-content>
  `,
  styleUrl: '../sign-in/auth-page.scss',
})
export class CustomSignUpPageComponent extends AuthPageBase {}
