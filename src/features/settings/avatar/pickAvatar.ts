import { ImageManipulator, SaveFormat } from 'expo-image-manipulator';
import { type ImagePickerAsset, launchImageLibraryAsync } from 'expo-image-picker';

/** Longest side in pixels. The picture is part of the profile, which a phone could not read back with a camera's photo. */
const LONGEST_SIDE = 512;
const QUALITY = 0.8;
/** About what a scaled picture takes, as a text: an animation can be small and still be heavy. */
const LONGEST_TEXT = 400_000;

/** A photo of the person's own as a data address. Null when they chose none. */
export async function pickAvatarDataUrl(): Promise<string | null> {
  const picked = await launchImageLibraryAsync({
    mediaTypes: ['images'],
    allowsEditing: true,
    aspect: [1, 1],
    quality: QUALITY,
    base64: true,
  });
  const asset = picked.canceled ? undefined : picked.assets?.[0];
  if (!asset?.base64) return null;
  const isSmall = Math.max(asset.width, asset.height) <= LONGEST_SIDE && asset.base64.length <= LONGEST_TEXT;
  return isSmall ? toDataUrl(asset.base64, asset.mimeType) : scaleDown(asset);
}

async function scaleDown({ uri, width, height }: ImagePickerAsset): Promise<string | null> {
  const side = Math.min(LONGEST_SIDE, Math.max(width, height));
  const image = await ImageManipulator.manipulate(uri)
    .resize(width >= height ? { width: side } : { height: side })
    .renderAsync();
  const { base64 } = await image.saveAsync({ format: SaveFormat.JPEG, compress: QUALITY, base64: true });
  return base64 ? toDataUrl(base64, 'image/jpeg') : null;
}

/** Some browsers give the text with its address already before it. */
function toDataUrl(base64: string, mimeType: string | undefined): string {
  const type = mimeType?.startsWith('image/') ? mimeType : 'image/jpeg';
  return `data:${type};base64,${base64.replace(/^data:[^,]*,/, '')}`;
}
