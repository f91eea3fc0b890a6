/*
 * Shows a reward that the guest holds and opens its details on a press. When the dialog reports a
 * redemption, the card passes that on through its own `updateReward`.
 */
import { Component, EventEmitter, Output, inject } from '@angular/core';
import { DialogOpener } from '../../ui/dialog/dialog-opener';
import { dialogScript } from '../../ui/dialog/dialog-script';
import { ScanRewardCardBase } from './scan-reward-card-base';

@Component({
  selector: 'app-custom-reward-card',
  template: `
    @if (reward; as held) {
      <span class="stage"><img [src]="getRewardImage()" alt="" /></span>
      @if (held.getName(); as name) {
        <h3>{{ name }}</h3>
      }
      @if (points) {
        <p>{{ points }}</p>
      }
      <button type="button" class="btn--primary--sm" (click)="openCustomRewardModal()">View Details</button>
    }
  `,
  styleUrl: './reward-card.scss',
})
export class CustomRewardCardComponent extends ScanRewardCardBase {
  private readonly dialogOpener = inject(DialogOpener);

  /** The guest has redeemed the reward in its details. */
  @Output() readonly updateReward = new EventEmitter<void>();

  async openCustomRewardModal(): Promise<void> {
    const script = await dialogScript(import('./custom-reward-details-component'));
    if (!script) return;
    // The dialog gets an emitter of its own, which the card relays just for as long as `open`
    // runs. Unsubscribing in `finally` ends the relay also when opening fails.
    const updateReward = new EventEmitter<void>();
    const listening = updateReward.subscribe(() => this.updateReward.emit());
    try {
      await this.dialogOpener.open({
        component: script.CustomRewardDetailsComponent,
        cssClass: 'scan-reward-detail',
        componentProps: { data: { reward: this.reward, scanReward: true, updateReward } },
        htmlAttributes: { 'aria-label': this.reward?.getName() || 'Reward details' },
      });
    } finally {
      listening.unsubscribe();
    }
  }

  /**
   * Read through a cast, since the reward's type isn't relied on to have this field. The template
   * leaves the line out when the value is missing or 0.
   */
  protected get points(): unknown {
    return (this.reward as { points_required_to_redeem?: unknown } | null | undefined)?.points_required_to_redeem;
  }
}
