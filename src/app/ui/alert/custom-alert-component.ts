import { type AfterViewInit, Component, type ElementRef, type OnDestroy, ViewChild, inject } from '@angular/core';
import { ReactiveFormsModule } from '@angular/forms';
import { QuorvaLocationService } from '../../api/clients/quorva-location-service';
import { QuorvaStoreMap } from '../../core/contracts/store-map';
import type { Restaurant } from '../../core/models/stores/restaurant';
import { addressText } from '../../core/util/addresses/address-text';
import { LoggerService } from '../../core/util/logger-service';
import { DialogHeadComponent } from '../dialog/dialog-head-component';
import { SvgIconComponent } from '../icon/svg-icon-component';
import { AlertModalBase } from './alert-modal-base';
import { AlertTextComponent } from './alert-text-component';

const ARE_YOU_HERE = 'are-you-here';

/** The app alert as guests see it: a message or a question, the form for a favourite's name, or "Are you here?" with the store. */
@Component({
  selector: 'app-custom-alert',
  imports: [AlertTextComponent, DialogHeadComponent, ReactiveFormsModule, SvgIconComponent],
  templateUrl: './custom-alert-component.html',
  styleUrl: './custom-alert-component.scss',
  host: { class: 'dialog' },
})
export class CustomAlertComponent extends AlertModalBase implements AfterViewInit, OnDestroy {
  private readonly quorvaLocationService = inject(QuorvaLocationService);
  private readonly drawStoreMap = inject(QuorvaStoreMap, { optional: true });
  private readonly logger = inject(LoggerService).for('CustomAlertComponent');

  @ViewChild('storeMap') private storeMap?: ElementRef<HTMLElement>;

  /** The store of the question whether the guest has arrived. */
  selectedLocation?: Restaurant;
  /** Without a map, be it the vendor's doing or the network's, only the address shows. */
  protected hasMap = this.drawStoreMap !== null;
  protected readonly formatAddress = addressText;
  private removeMap?: () => void;
  private closed = false;

  ngAfterViewInit(): void {
    if (this.asksForArrival) void this.initMap();
  }

  ngOnDestroy(): void {
    this.closed = true;
    this.removeMap?.();
  }

  get asksForArrival(): boolean {
    return this.content.name?.includes(ARE_YOU_HERE) === true;
  }

  /** Without the store or its map, the question still stands. */
  async initMap(): Promise<void> {
    const id = this.content.name?.replace(`${ARE_YOU_HERE}-`, '').trim();
    if (!id) return;
    try {
      const store = await this.quorvaLocationService.location(id);
      if (!store) return;
      this.selectedLocation = store;
      if (!this.storeMap || !this.drawStoreMap) return;
      this.removeMap = await this.drawStoreMap(this.storeMap.nativeElement, store);
      if (this.closed) this.removeMap();
    } catch (failure) {
      this.hasMap = false;
      this.logger.warn('no map for the arrival question', failure);
    }
  }
}
