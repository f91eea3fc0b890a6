import { Directive, Input, type OnInit } from '@angular/core';
import type { Restaurant } from '../../core/models/stores/restaurant';
import type { HoursSection } from './offered-hours';

/** A store's week, a section for each way to get the food. */
@Directive()
export abstract class LocationInfoBase implements OnInit {
  @Input({ required: true }) location!: Restaurant;

  startingTab: HoursSection = 'pickupHours';
  /** The open section. */
  currentTab: HoursSection | null = null;

  ngOnInit(): void {
    this.currentTab = this.startingTab;
  }

  /** Opens the section; with `toggle`, closes it when it is the open one. */
  onHandoffChange(section: HoursSection, toggle = false): void {
    this.currentTab = toggle && section === this.currentTab ? null : section;
  }
}
