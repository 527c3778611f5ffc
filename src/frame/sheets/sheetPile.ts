/** On the phone the system itself keeps people in the sheet on top. */
export const useSheetPile = (): object => ({});
