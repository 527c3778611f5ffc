/** Browsers on phones have one, most on desktops have none. */
export const hasShareSheet = (): boolean => typeof navigator.share === 'function';
