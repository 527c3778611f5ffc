import { setStringAsync } from 'expo-clipboard';
import { Platform } from 'react-native';
import Share from 'react-native-share';
import { saveFile, shareFile } from './shareFile';

jest.mock('expo-clipboard', () => ({ setStringAsync: jest.fn(async () => true) }));
jest.mock('react-native-share', () => ({
  __esModule: true,
  default: { open: jest.fn(async () => ({ success: true })) },
}));
const copy = jest.mocked(setStringAsync);

const picture = {
  url: 'data:image/png;base64,iVBORw0KGgo=',
  filename: 'nuvra-rain',
  title: 'Rain',
  message: 'It rains',
};
const downloads: string[] = [];
const share = jest.fn();

beforeEach(() => {
  copy.mockClear();
  share.mockReset();
  downloads.length = 0;
  jest.spyOn(HTMLAnchorElement.prototype, 'click').mockImplementation(function (this: HTMLAnchorElement) {
    downloads.push(this.download);
  });
  Object.assign(URL, { createObjectURL: () => 'blob:picture', revokeObjectURL: () => undefined });
  Object.assign(navigator, { share, canShare: ({ files }: ShareData) => files?.[0]?.type === 'image/png' });
});

afterEach(() => jest.restoreAllMocks());

const named = (name: string) => new DOMException('No', name);

test('a browser’s dialog gets picture and message, and closing it is no error', async () => {
  expect(await shareFile(picture)).toEqual({ success: true, dismissed: false });
  expect(share.mock.calls[0]?.[0]).toMatchObject({
    title: 'Rain',
    text: 'It rains',
    files: [{ name: 'nuvra-rain.png' }],
  });
  share.mockRejectedValueOnce(named('AbortError'));
  expect(await shareFile(picture)).toEqual({ success: false, dismissed: true });
  share.mockRejectedValueOnce(named('DataError'));
  await expect(shareFile(picture)).rejects.toThrow('No');
  expect(downloads).toEqual([]);
});

test('without a dialog the picture is downloaded, and only sharing copies the message', async () => {
  const copied = { success: false, dismissed: true, copied: true };
  share.mockRejectedValueOnce(named('NotAllowedError'));
  expect(await shareFile(picture)).toEqual(copied);
  Object.assign(navigator, { canShare: undefined });
  expect(await shareFile(picture)).toEqual(copied);
  expect(copy.mock.calls).toEqual([['It rains'], ['It rains']]);
  expect(await saveFile(picture)).toEqual({ success: false, dismissed: false });
  expect(copy).toHaveBeenCalledTimes(2);
  expect(downloads).toEqual(['nuvra-rain.png', 'nuvra-rain.png', 'nuvra-rain.png']);
});

test.each([
  ['ios', 'nuvra-rain.png'],
  ['android', 'nuvra-rain'],
] as const)('on %s the picture goes out as %s', async (system, filename) => {
  jest.replaceProperty(Platform, 'OS', system);
  const phone = jest.requireActual<typeof import('./shareFile')>('./shareFile.ts');
  for (const send of [phone.shareFile, phone.saveFile]) {
    expect(await send(picture)).toEqual({ success: true, dismissed: false });
    expect(Share.open).toHaveBeenLastCalledWith(expect.objectContaining({ filename }));
  }
});
