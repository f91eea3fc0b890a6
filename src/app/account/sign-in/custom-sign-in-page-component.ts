/*
 * Frames the sign-in form with the page layout and an optional footer, while the inherited page
 * class decides through showForm when the form exists.
 */
import { Component } from '@angular/core';
import { IonContent } from '@ionic/angular/ion-content';
import { CustomFooterComponent } from '../../ui/footer/custom-footer-component';
import { ShowFooterDirective } from '../../ui/footer/show-footer-directive';
import { LayoutRightComponent } from '../../ui/layout/layout-right-component';
import { AuthPageBase } from './auth-page-base';
import { CustomSignInComponent } from './custom-sign-in-component';

@Component({
  selector: 'app-custom-sign-in-page',
  imports: [CustomFooterComponent, CustomSignInComponent, IonContent, LayoutRightComponent, ShowFooterDirective],
  template: `
    <ion-content [class.app-mode]="environment.isMobileApp">
      <div id="sign-in-page" class="place">
        <app-layout-right>
          @if (showForm) {
            <app-custom-sign-in />
          }
        </app-layout-right>
      </div>
      <app-custom-footer *appShowFooter="environment.showComponentFooter" />
    </ion-content>
  `,
  styleUrl: './auth-page.scss',
})
export class CustomSignInPageComponent extends AuthPageBase {}
