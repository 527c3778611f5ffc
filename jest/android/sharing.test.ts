import Share from 'react-native-share';
import { shareLink } from '@/features/share/shareLink';
import { presentSheet } from '@/frame/sheets/presentSheet';
import { SHEET_IDS } from '@/frame/sheets/sheetIds';
import { isDrawn, launch, settle, shown, signIn } from './phone';
import { SHEET_SAMPLES } from './samples';

test('a link counts as shared only if the dialog has not just been closed', async () => {
  const open = jest.spyOn(Share, 'open');
  const share = () => shareLink('A round', { type: 'upOrDown', slug: 'btc-5m' });
  expect(await share()).toEqual({ action: 'sharedAction' });
  open.mockResolvedValueOnce({ success: false, dismissedAction: true, message: 'CANCELED' });
  expect(await share()).toEqual({ action: 'dismissedAction' });
});

test('a card can be shared, and not saved where nothing keeps it', async () => {
  const person = await signIn();
  await launch();
  const payload = await SHEET_SAMPLES[SHEET_IDS.SHARE_CARD]?.(person);
  await presentSheet(SHEET_IDS.SHARE_CARD, payload as never);
  await shown('shareCard.share');
  await settle();
  expect(isDrawn('shareCard.save')).toBe(false);
});
