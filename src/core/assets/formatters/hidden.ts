/** Stands in for every dollar figure while balances are hidden. */
export const HIDDEN = '••••';
