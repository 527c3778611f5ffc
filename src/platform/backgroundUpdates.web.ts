/** A closed page does nothing. */
export const registerBackgroundUpdateTask = async (): Promise<void> => undefined;
