// Points, rewards and messages.
export { CustomHistoryModule } from '../../../loyalty/history/custom-history-module';
export { CustomRecentModule } from '../../../loyalty/hub/custom-recent-module';
export { CustomRewardTooltipModalComponent } from '../../../loyalty/hub/custom-reward-tooltip-modal-component';
export { WhatsHotComponent } from '../../../loyalty/messages/whats-hot-component';
export { CustomEarnPointModalComponent } from '../../../loyalty/receipts/custom-earn-point-modal-component';
export { CustomScanReceiptModule } from '../../../loyalty/receipts/custom-scan-receipt-module';
export { CustomRewardDetailsComponent } from '../../../loyalty/rewards/custom-reward-details-component';
export { CustomRewardRedemptionModalComponent } from '../../../loyalty/rewards/custom-reward-redemption-modal-component';
