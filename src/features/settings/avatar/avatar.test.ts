import { act, renderHook } from '@testing-library/react';
import { ImageManipulator } from 'expo-image-manipulator';
import { launchImageLibraryAsync } from 'expo-image-picker';
import { pickAvatarDataUrl } from './pickAvatar';
import { getTokenInitials } from './TokenAvatar';
import { useAvatarChoice } from './useAvatarChoice';

jest.mock('expo-image-picker', () => ({ launchImageLibraryAsync: jest.fn() }));
const mockResize = jest.fn();
jest.mock('expo-image-manipulator', () => ({
  SaveFormat: { JPEG: 'jpeg' },
  ImageManipulator: { manipulate: jest.fn() },
}));

const pick = (asset: object | null) =>
  jest
    .mocked(launchImageLibraryAsync)
    .mockResolvedValueOnce({ canceled: !asset, assets: asset && [asset] } as never);

beforeEach(() => {
  const image = { renderAsync: async () => ({ saveAsync: async () => ({ base64: 'SMALL' }) }) };
  mockResize.mockReturnValue(image);
  jest.mocked(ImageManipulator.manipulate).mockReturnValue({ resize: mockResize } as never);
});

test.each([
  [null, null],
  [{ width: 100, height: 100 }, null],
  [{ width: 512, height: 512, base64: 'AA', mimeType: 'image/png' }, 'data:image/png;base64,AA'],
  [{ width: 100, height: 100, base64: 'AA', mimeType: 'video/mp4' }, 'data:image/jpeg;base64,AA'],
  [{ width: 100, height: 100, base64: 'data:image/png;base64,AA' }, 'data:image/jpeg;base64,AA'],
])('the photo %j becomes %s', async (asset, avatar) => {
  pick(asset);
  expect(await pickAvatarDataUrl()).toBe(avatar);
  expect(mockResize).not.toHaveBeenCalled();
});

test('a large photo is scaled down, and a heavy small one is saved anew', async () => {
  pick({ uri: 'a', width: 3000, height: 4000, base64: 'LARGE', mimeType: 'image/png' });
  expect(await pickAvatarDataUrl()).toBe('data:image/jpeg;base64,SMALL');
  pick({ uri: 'b', width: 300, height: 200, base64: 'A'.repeat(500_000), mimeType: 'image/gif' });
  expect(await pickAvatarDataUrl()).toBe('data:image/jpeg;base64,SMALL');
  expect(mockResize.mock.calls).toEqual([[{ height: 512 }], [{ width: 300 }]]);
});

test.each([
  [' usdc ', 'US'],
  ['🦊x', '🦊X'],
  ['  ', '?'],
  [undefined, '?'],
])('the letters of %j are %s', (symbol, initials) => {
  expect(getTokenInitials(symbol)).toBe(initials);
});

test('a refused picture stays with its error until it is saved', async () => {
  const save = jest
    .fn()
    .mockResolvedValueOnce(false)
    .mockRejectedValueOnce(new Error())
    .mockResolvedValue(true);
  const close = jest.fn();
  const { result } = renderHook(() =>
    useAvatarChoice({ currentAvatar: 'old', onSelectAvatar: save, onClose: close }),
  );
  expect(result.current.canSave).toBe(false);
  act(() => result.current.choose(''));
  for (let refusals = 0; refusals < 2; refusals += 1) {
    await act(() => result.current.save());
    expect(result.current.error).toMatch(/could not be saved/);
    expect(close).not.toHaveBeenCalled();
  }
  await act(() => result.current.save());
  expect(close).toHaveBeenCalledTimes(1);
  expect(save.mock.calls).toEqual([[''], [''], ['']]);
});
