import { t } from '@/ui/language';

/** A photo for support, ready to be uploaded. */
export interface PickedSupportImage {
  /** "data:image/jpeg;base64,…" */
  dataUrl: string;
  /** Where it lies on this device. */
  previewUri: string;
  width: number;
  height: number;
  byteSize: number;
}

export const SUPPORT_IMAGE_MAX_BYTES = 4 * 1024 * 1024;
/** Of the JPEG, from 0 to 1. */
export const SUPPORT_IMAGE_QUALITY = 0.55;

/** How every JPEG begins as base64. */
const JPEG_START = '/9j/';

export function decodedBase64Bytes(text: string): number {
  const padding = text.endsWith('==') ? 2 : text.endsWith('=') ? 1 : 0;
  return Math.max(0, Math.floor((text.length * 3) / 4) - padding);
}

interface EncodedImage {
  uri?: string;
  width?: number;
  height?: number;
  base64?: string | null;
}

/** Throws, in words for the person, what support would not take. */
export function prepareSupportImage({ uri, width, height, base64 }: EncodedImage): PickedSupportImage {
  if (!base64?.startsWith(JPEG_START) || !uri || !width || !height) {
    throw new Error(t('chat.image.unreadable', 'That image could not be prepared. Please choose another.'));
  }
  const byteSize = decodedBase64Bytes(base64);
  if (byteSize > SUPPORT_IMAGE_MAX_BYTES) {
    throw new Error(
      t(
        'chat.image.tooLarge',
        'That image is still larger than 4 MB after compression. Please choose a smaller image.',
      ),
    );
  }
  return { dataUrl: `data:image/jpeg;base64,${base64}`, previewUri: uri, width, height, byteSize };
}
