import { Platform } from 'react-native';
import Share from 'react-native-share';

export interface SharedPicture {
  /** A PNG picture as a data address. */
  url: string;
  /** Without its ending. */
  filename: string;
  title: string;
  message: string;
}

export interface ShareOutcome {
  success: boolean;
  /** The person closed the dialog. Not every phone tells. */
  dismissed: boolean;
  /** There was no dialog: the picture is among the downloads and the message in the clipboard. */
  copied?: boolean;
}

/** Offers a picture and its message to the phone's other apps. Closing the dialog is no error. */
export async function shareFile({ url, filename, title, message }: SharedPicture): Promise<ShareOutcome> {
  const { success, dismissedAction = false } = await Share.open({
    url,
    type: 'image/png',
    // An iPhone tells a picture by the name's ending; Android adds one itself.
    filename: Platform.OS === 'ios' ? `${filename}.png` : filename,
    title,
    message,
    failOnCancel: false,
    // Elsewhere the other app could not read the picture.
    useInternalStorage: true,
  });
  return { success, dismissed: dismissedAction };
}

/** Android's dialog leads to other apps only, and most phones have none there that keeps a picture. */
export const canSaveFile = Platform.OS !== 'android';

/** The same dialog: an iPhone's photos and files are among its places. */
export const saveFile = shareFile;
