/** As many of the followed as the backend lists at once. */
export const FOLLOWED = { limit: 200 } as const;
