/** iPhones put a card below every open modal or sheet, where nobody sees it come. So all of them are cards. */
export const coveringScreens = { card: 'card', modal: 'card', sheet: 'card' } as const;
