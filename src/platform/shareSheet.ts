import { Share } from 'react-native';
import NativeShare from 'react-native-share';

/** Whether links can be handed to other apps. */
export const hasShareSheet = (): boolean => true;

interface SharedText {
  title: string;
  message: string;
}

/**
 * Offers a text to the phone's other apps, and answers as `Share.share` does. That one calls it shared on Android as soon
 * as the dialog is open.
 */
export async function shareText({ title, message }: SharedText): Promise<{ action: string }> {
  const { success } = await NativeShare.open({ title, subject: title, message, failOnCancel: false });
  return { action: success ? Share.sharedAction : Share.dismissedAction };
}
