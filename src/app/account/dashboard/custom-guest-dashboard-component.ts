/*
 * Prepares the guest dashboard and decides whether it tells of a campaign. On start it turns off
 * the swipe back, asks for the campaign's dates, and only then reads whether it runs as a mobile
 * app. Until those answers arrive the fields keep their first values, so no campaign shows.
 */
import { Component, type OnInit, inject } from '@angular/core';
import { RouterLink } from '@angular/router';
import { IonContent } from '@ionic/angular/ion-content';
import { IonRouterOutlet } from '@ionic/angular/ion-router-outlet';
import { CustomUtilService } from '../../core/flows/custom-util-service';
import { StoreCurrencyService } from '../../core/services/store-currency-service';
import { settingsStore } from '../../core/settings/settings-store';
import { SeoPageBase } from '../../ui/seo-page-base';

/** Home for guests without a session. While a campaign runs, it tells of that. */
@Component({
  selector: 'app-custom-guest-dashboard',
  imports: [IonContent, RouterLink],
  templateUrl: './custom-guest-dashboard-component.html',
  styleUrl: './custom-guest-dashboard-component.scss',
})
export class CustomGuestDashboardComponent extends SeoPageBase implements OnInit {
  private readonly routerOutlet = inject(IonRouterOutlet);
  private readonly customUtilService = inject(CustomUtilService);
  protected readonly storeCurrencyService = inject(StoreCurrencyService);

  showCamp = false;
  campStartDate?: string;
  campEndDate?: string;
  isMobileApp = false;

  async ngOnInit(): Promise<void> {
    this.routerOutlet.swipeGesture = false; // nothing lies behind a guest's home
    await this.loadCampaignData();
    // Compared strictly, so an unset value counts as false.
    this.isMobileApp = settingsStore.isMobileApp === true;
  }

  async loadCampaignData(): Promise<void> {
    const dates = await this.customUtilService.getCampaignDates();
    if (!dates) return;
    // Copies the dates onto the fields of the same names; renaming a field here would raise no
    // compile error at this line.
    Object.assign(this, dates);
    this.showCamp = this.customUtilService.isCampaignActive(dates.campStartDate, dates.campEndDate);
  }
}
