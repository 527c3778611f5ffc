/*
 * Checks both ways for a link to leave the app: copied where there is no share sheet, with a toast
 * for success or failure, and handed to navigator.share where there is one.
 */
import { setStringAsync } from 'expo-clipboard';
import { provideToasts } from '@/core/toasts';
import { shareLink } from './shareLink';

jest.mock('expo-clipboard', () => ({ setStringAsync: jest.fn(async () => true) }));

const route = { type: 'upOrDown', slug: 'btc-5m' } as const;
const link = expect.stringMatching(/^http.*\/up-or-down\/btc-5m$/);

test('a link goes to the share sheet, and is copied where there is none', async () => {
  const toasts = { success: jest.fn(), error: jest.fn(), info: jest.fn() };
  provideToasts(toasts);
  // A copied link also answers dismissedAction, because copying does not count as sharing.
  await expect(shareLink('A round', route)).resolves.toMatchObject({ action: 'dismissedAction' });
  expect(setStringAsync).toHaveBeenCalledWith(link);
  expect(toasts.success).toHaveBeenCalledWith('Link copied');

  jest.mocked(setStringAsync).mockRejectedValueOnce(new Error('not allowed'));
  await shareLink('A round', route);
  expect(toasts.error).toHaveBeenCalledTimes(1);

  const share = jest.fn().mockResolvedValue(undefined);
  // Without `configurable` the property could not be deleted below, and later code would still
  // find a share sheet.
  Object.defineProperty(navigator, 'share', { value: share, configurable: true });
  await shareLink('A round', route);
  expect(share).toHaveBeenCalledWith(expect.objectContaining({ title: 'A round' }));
  // Both calls come from the copies above; the share sheet must not add a third.
  expect(setStringAsync).toHaveBeenCalledTimes(2);
  Reflect.deleteProperty(navigator, 'share');
});
