/** Rounded down, and never below 0: how points and days are counted. */
export const toWhole = (value: number | null | undefined): number => Math.max(0, Math.floor(value ?? 0));
