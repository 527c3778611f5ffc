import { setStringAsync } from 'expo-clipboard';
import type { SharedPicture, ShareOutcome } from './shareFile';

export type { SharedPicture, ShareOutcome };

const isNamed = (error: unknown, name: string) => error instanceof Error && error.name === name;

/** Opens the browser's share dialog. Where it takes no pictures, the picture is downloaded and the message copied. */
export async function shareFile(shared: SharedPicture): Promise<ShareOutcome> {
  const { title, message } = shared;
  const content = { files: [await readPicture(shared)], title, text: message };
  if (navigator.canShare?.(content)) {
    try {
      await navigator.share(content);
      return { success: true, dismissed: false };
    } catch (error) {
      if (isNamed(error, 'AbortError')) return { success: false, dismissed: true };
      // Drawing the picture took longer than this browser remembers the press.
      if (!isNamed(error, 'NotAllowedError')) throw error;
    }
  }
  await saveFile(shared);
  const copied = await setStringAsync(message).catch(() => false);
  return { success: false, dismissed: true, copied };
}

export const canSaveFile = true;

/** A browser does not tell what becomes of a download. */
export async function saveFile(shared: SharedPicture): Promise<ShareOutcome> {
  const picture = await readPicture(shared);
  const address = URL.createObjectURL(picture);
  const link = document.createElement('a');
  link.href = address;
  link.download = picture.name;
  link.click();
  setTimeout(() => URL.revokeObjectURL(address), DOWNLOAD_START_MS);
  return { success: false, dismissed: false };
}

const DOWNLOAD_START_MS = 60_000;

async function readPicture({ url, filename }: SharedPicture): Promise<File> {
  const content = await (await fetch(url)).blob();
  return new File([content], `${filename}.png`, { type: 'image/png' });
}
