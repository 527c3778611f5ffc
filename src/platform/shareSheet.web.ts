import { Share } from 'react-native';

/** Browsers on phones have one, most on desktops have none. */
export const hasShareSheet = (): boolean => typeof navigator.share === 'function';

/** Rejects when the dialog is closed, as browsers do. */
export const shareText = (shared: { title: string; message: string }): Promise<{ action: string }> =>
  Share.share(shared);
