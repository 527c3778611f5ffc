/*
 * Follows a share button from the press to the payload of the card's sheet. The session's identity
 * and the signed-in user are set before each test, and the sheet is dismissed after it, so that
 * one test's card is not taken for the next one's.
 */
import { useAuthStore } from '@/core/auth/authStore';
import { provideSessionIdentity } from '@/core/session/owner';
import { finalizeSheetDismissal } from '@/frame/sheets/presentSheet';
import { SHEET_IDS } from '@/frame/sheets/sheetIds';
import { useSheetPayloadStore } from '@/frame/sheets/sheetStore';
import { shareRecord, shareSocialTrade } from './shareCards';
import { getSharedCard } from './sharedCard.fixture';

const identity = { subject: 'ada' as string | null, generation: 0 };
const record = { range: '30d', calls: 2, wins: 1, realizedPnl: 3, currentStreak: 0 } as const;

beforeEach(() => {
  // Hands out a copy, because a test changes `identity` in place: a reference kept from before
  // would change along with it and hide the difference.
  provideSessionIdentity(() => ({ ...identity }));
  useAuthStore.setState({ user: { id: '1', userName: 'ada', avatar: 'ada.png' } as never });
});

afterEach(() => finalizeSheetDismissal(SHEET_IDS.SHARE_CARD));

test('a card names its sender, or the author of the trade that it shows', async () => {
  const payload = () => useSheetPayloadStore.getState().payloads.get(SHEET_IDS.SHARE_CARD);
  await shareRecord(record);
  expect(getSharedCard()).toMatchObject({ username: 'ada', avatarUrl: 'ada.png', record: { calls: 2 } });
  expect(payload()).toMatchObject({ username: 'ada' });
  finalizeSheetDismissal(SHEET_IDS.SHARE_CARD);

  const onShared = jest.fn();
  await shareSocialTrade(
    { authorName: 'Bo Lind', authorHandle: 'bo', marketTitle: 'Rain?', outcome: 'Yes' },
    onShared,
  );
  // shareSocialTrade gives its card no sharer, so the signed-in user's avatar must not turn up
  // beside the author's handle.
  expect(getSharedCard()).toMatchObject({ username: 'bo', avatarUrl: undefined, title: 'Rain?' });
  expect(payload()).toMatchObject({ username: 'bo', onShared });
});

test('somebody who signs out meanwhile leaves no card behind', async () => {
  const opening = shareRecord(record);
  // shareRecord runs up to its first await before it returns, so the owner is already noted; the
  // new generation arrives before the check that precedes the sheet.
  identity.generation += 1;
  await opening;
  expect(getSharedCard).toThrow();
});
