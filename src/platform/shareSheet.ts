/** Whether links can be handed to other apps. */
export const hasShareSheet = (): boolean => true;
