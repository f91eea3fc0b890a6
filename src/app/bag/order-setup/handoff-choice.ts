/** What the browser keeps: the way of handing over that the guest has chosen, until it is applied. */
export const SELECTED_HANDOFF = 'selectedHandoffMode';
/** That of the placed order which the guest is changing. */
export const CONFIRMATION_HANDOFF = 'confirmationHandOff';
