import { presentSheet } from '@/frame/sheets/presentSheet';
import { SHEET_IDS } from '@/frame/sheets/sheetIds';
import type { ShareCardModel } from '../cards/shareCard';

export interface SharePresentation {
  /** The handle that the card names. */
  username?: string;
  avatarUrl?: string;
  /** For a card without a code of its own. */
  referralCode?: string;
  /** The card has gone out. Saving it, or closing the phone's dialog, does not count. */
  onShared?: () => void;
  /** The sheet is gone. */
  onClose?: () => void;
}

export interface ShareCardPayload extends SharePresentation {
  card: ShareCardModel;
}

declare module '@/frame/sheets/sheetPayloads' {
  interface SheetPayloads {
    [SHEET_IDS.SHARE_CARD]: ShareCardPayload;
  }
}

/** Shows somebody their card, ready to be shared or saved. Every share button that sends a picture ends here. */
export async function presentShareCard(
  card: ShareCardModel | null | undefined,
  options: SharePresentation = {},
): Promise<void> {
  if (!card) return;
  const { onClose } = options;
  await presentSheet(SHEET_IDS.SHARE_CARD, {
    card,
    ...options,
    ...(onClose && { onSheetDidDismiss: onClose }),
  });
}
