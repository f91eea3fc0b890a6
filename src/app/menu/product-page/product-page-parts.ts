import { IonContent } from '@ionic/angular/ion-content';
import { IonRefresher } from '@ionic/angular/ion-refresher';
import { IonRefresherContent } from '@ionic/angular/ion-refresher-content';
import { BusyDirective } from '../../ui/busy/busy-directive';
import { CustomFooterComponent } from '../../ui/footer/custom-footer-component';
import { ShowFooterDirective } from '../../ui/footer/show-footer-directive';
import { CustomProductDetailsModule } from './custom-product-details-module';

/** What the template that both product pages share is made of. */
export const PRODUCT_PAGE_PARTS = [
  BusyDirective,
  CustomFooterComponent,
  CustomProductDetailsModule,
  IonContent,
  IonRefresher,
  IonRefresherContent,
  ShowFooterDirective,
];
