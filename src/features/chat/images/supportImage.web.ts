import { ImageManipulator, SaveFormat } from 'expo-image-manipulator';
import { launchImageLibraryAsync } from 'expo-image-picker';
import { type PickedSupportImage, prepareSupportImage, SUPPORT_IMAGE_QUALITY } from './preparedImage';

/** A browser hands over the file as it is, screenshots as PNG for one: here it becomes the JPEG that phones make. */
export async function pickCompressedSupportImage(): Promise<PickedSupportImage | null> {
  const picked = await launchImageLibraryAsync({ mediaTypes: ['images'] });
  return picked.canceled ? null : prepareSupportImage(await toJpeg(picked.assets[0]?.uri));
}

async function toJpeg(uri = '') {
  try {
    const image = await ImageManipulator.manipulate(uri).renderAsync();
    return await image.saveAsync({
      format: SaveFormat.JPEG,
      compress: SUPPORT_IMAGE_QUALITY,
      base64: true,
    });
  } catch {
    // No picture at all, whatever its name says.
    return {};
  }
}
