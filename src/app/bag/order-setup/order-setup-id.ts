/** By which pages and services find the open dialog. */
export const ORDER_SETUP_ID = 'timeModeSelectionModal';
