import { ImageManipulator } from 'expo-image-manipulator';
import { launchImageLibraryAsync } from 'expo-image-picker';
import { decodedBase64Bytes, prepareSupportImage, SUPPORT_IMAGE_MAX_BYTES } from './preparedImage';
import { pickCompressedSupportImage } from './supportImage';

jest.mock('expo-image-picker', () => ({ launchImageLibraryAsync: jest.fn() }));
jest.mock('expo-image-manipulator', () => ({
  SaveFormat: { JPEG: 'jpeg' },
  ImageManipulator: { manipulate: jest.fn() },
}));

/** The base64 text of a JPEG with so many bytes. */
function jpegOf(bytes: number): string {
  const padding = (3 - (bytes % 3)) % 3;
  return '/9j/'.padEnd(Math.ceil(bytes / 3) * 4 - padding, 'A') + '='.repeat(padding);
}

test('takes JPEGs of 4 MB and nothing larger or other', () => {
  const place = { uri: 'file:///a.jpg', width: 4, height: 3 };
  expect(decodedBase64Bytes('AAAAAA==')).toBe(4);
  expect(prepareSupportImage({ ...place, base64: jpegOf(SUPPORT_IMAGE_MAX_BYTES) })).toMatchObject({
    byteSize: SUPPORT_IMAGE_MAX_BYTES,
    previewUri: place.uri,
  });
  expect(() => prepareSupportImage({ ...place, base64: jpegOf(SUPPORT_IMAGE_MAX_BYTES + 1) })).toThrow(
    /larger than 4 MB/,
  );
  expect(() => prepareSupportImage({ ...place, base64: 'iVBORw0KGgo=' })).toThrow(/could not be prepared/);
  expect(() => prepareSupportImage({ ...place, width: 0, base64: jpegOf(9) })).toThrow(/could not/);
});

test('a screenshot that the browser hands over as PNG is sent as JPEG, and what is no image is refused', async () => {
  const pick = { canceled: false, assets: [{ uri: 'blob:png', width: 4, height: 3 }] } as never;
  jest.mocked(launchImageLibraryAsync).mockResolvedValueOnce({ canceled: true, assets: null });
  expect(await pickCompressedSupportImage()).toBeNull();
  const saveAsync = jest.fn(async () => ({ uri: 'blob:jpeg', width: 4, height: 3, base64: jpegOf(9) }));
  const manipulate = jest.mocked(ImageManipulator.manipulate);
  manipulate.mockReturnValueOnce({ renderAsync: async () => ({ saveAsync }) } as never);
  jest.mocked(launchImageLibraryAsync).mockResolvedValue(pick);
  expect(await pickCompressedSupportImage()).toMatchObject({
    dataUrl: `data:image/jpeg;base64,${jpegOf(9)}`,
    previewUri: 'blob:jpeg',
  });
  expect(saveAsync).toHaveBeenCalledWith({ format: 'jpeg', compress: 0.55, base64: true });
  manipulate.mockReturnValueOnce({ renderAsync: async () => Promise.reject(new Error('no image')) } as never);
  await expect(pickCompressedSupportImage()).rejects.toThrow(/could not be prepared/);
});
