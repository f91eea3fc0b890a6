/** The views of the dialog of saved cards. */
export enum ParPaymentModalView {
  PAYMENT_SELECTION,
  ADD_NEW_CARD,
  REMOVE_CARD,
}

/** The views of the dialog of rewards and offers. */
export enum ParRewardModalView {
  ALL_REWARDS,
  REWARD_INFO,
}
