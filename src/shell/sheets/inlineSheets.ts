/** Whether the keyboard has to be kept in a sheet of the screen's own. On the phone the system does that. */
export const useHasInlineSheet = (): boolean => false;
