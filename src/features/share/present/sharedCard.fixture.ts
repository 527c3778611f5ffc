import { SHEET_IDS } from '@/frame/sheets/sheetIds';
import { useSheetPayloadStore } from '@/frame/sheets/sheetStore';
import type { ShareCardModel } from '../cards/shareCard';
import type { ShareCardPayload } from './presentShareCard';

/** The card that somebody is about to share. Throws while there is none. */
export function getSharedCard(): ShareCardModel {
  const payload = useSheetPayloadStore.getState().payloads.get(SHEET_IDS.SHARE_CARD);
  if (!payload) throw new Error('Nothing is being shared');
  return (payload as ShareCardPayload).card;
}
