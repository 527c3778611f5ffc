import type { SHEET_IDS } from '@/frame/sheets/sheetIds';
import type { SheetProps } from '@/frame/sheets/sheetPayloads';
import { ShareCardComposer } from './ShareCardComposer';

/** Where every shared card goes out from. The card knows its own avatar. */
export const ShareCardSheet = ({
  card,
  username,
  referralCode,
  onShared,
  onClose,
  scrollRef,
}: SheetProps<typeof SHEET_IDS.SHARE_CARD>) => (
  <ShareCardComposer {...{ card, username, referralCode, onShared, onClose, scrollRef }} />
);
