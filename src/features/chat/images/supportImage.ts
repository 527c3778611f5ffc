import { launchImageLibraryAsync } from 'expo-image-picker';
import { type PickedSupportImage, prepareSupportImage, SUPPORT_IMAGE_QUALITY } from './preparedImage';

/** One photo of the person's own, as a JPEG. Null when they chose none; throws what the composer then shows. */
export async function pickCompressedSupportImage(): Promise<PickedSupportImage | null> {
  const picked = await launchImageLibraryAsync({
    mediaTypes: ['images'],
    allowsEditing: false,
    quality: SUPPORT_IMAGE_QUALITY,
    base64: true,
  });
  return picked.canceled ? null : prepareSupportImage(picked.assets[0] ?? {});
}
