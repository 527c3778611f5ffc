/** How screens are presented that cover the one below. */
export const coveringScreens = { card: 'card', modal: 'fullScreenModal', sheet: 'formSheet' } as const;
