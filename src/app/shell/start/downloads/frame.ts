// What any page needs soon after it has shown: analytics, dialogs, the drawer, the footer.
export { IonModal } from '@ionic/core/components/ion-modal.js';
export { MenuDialogs } from '../../../menu/menu-dialogs';
export { CustomOrderModule } from '../../frame/custom-order-module';
export { NavbarDrawerComponent } from '../../frame/header/navbar-drawer-component';
export { CustomNotFoundModule } from '../../frame/not-found/custom-not-found-module';
export { CustomAnalyticsService } from '../../services/analytics/custom-analytics-service';
export { GA4v2EventBuilder } from '../../services/analytics/ga4v2-event-builder';
export { StartTasks } from '../start-tasks';
export { AlertService } from '../../../ui/alert/alert-service';
export { CustomAlertComponent } from '../../../ui/alert/custom-alert-component';
export { CustomWarningModalComponent } from '../../../ui/catering-warning/custom-warning-modal-component';
export { CustomFooterComponent } from '../../../ui/footer/custom-footer-component';
export { FooterViewComponent } from '../../../ui/footer/footer-view-component';
export { ShowFooterDirective } from '../../../ui/footer/show-footer-directive';
