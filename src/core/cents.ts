/** Without the noise of binary fractions, in which 1.15 dollars are 114.99999999999999 cents. */
const inCents = (dollars: number): number => Number((dollars * 100).toFixed(6));

/** Dollars to the nearest cent; half a cent goes up. */
export const roundToCents = (dollars: number): number => Math.round(inCents(dollars)) / 100;

export const floorToCents = (dollars: number): number => Math.floor(inCents(dollars)) / 100;
