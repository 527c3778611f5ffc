import { type RefObject, useRef, useState } from 'react';
import type { HostInstance } from 'react-native';
import { ANALYTICS_EVENTS, analyticsErrorCategory, track } from '@/core/analytics';
import { noteOwner, type WorkOwner } from '@/core/session/owner';
import { toasts } from '@/core/toasts';
import { saveFile, shareFile } from '@/platform/shareFile';
import { captureView } from '@/platform/viewCapture';
import { t } from '@/ui/language';
import type { ShareCardModel } from '../cards/shareCard';
import { EXPORT_WIDTH } from '../draw/cardSize';
import { buildShareCardMessage } from '../shareMessage';
import { nameCard } from './cardNames';

export type ShareAction = 'share' | 'save';

interface ShareActionsInput {
  /** As others may see it. */
  card: ShareCardModel;
  shareUrl: string;
  cardView: RefObject<HostInstance | null>;
  /** Something of the card is still missing. */
  isBlocked: boolean;
  onShared?: () => void;
}

/** Sends the card as it is drawn, one action at a time. */
export function useShareActions({ card, shareUrl, cardView, isBlocked, onShared }: ShareActionsInput) {
  /** Two quick presses meet before anything is drawn anew. */
  const isBusy = useRef(false);
  const [pending, setPending] = useState<ShareAction | null>(null);

  async function captureImage(): Promise<string | undefined> {
    if (isBlocked || !cardView.current) return undefined;
    return captureView(cardView.current, EXPORT_WIDTH);
  }

  async function deliverCard(action: ShareAction, message: string, owner: WorkOwner): Promise<void> {
    const url = await owner.settle(captureImage());
    if (!url) return;
    const deliver = action === 'share' ? shareFile : saveFile;
    const { success, dismissed, copied } = await owner.settle(deliver({ url, message, ...nameCard(card) }));
    void track(ANALYTICS_EVENTS.SHARE_OUTCOME, {
      card_kind: card.kind,
      outcome: success ? 'shared' : 'dismissed_or_unknown',
      action,
    });
    if (copied) toasts.success(t('share.card.copied', 'Picture saved and message copied'));
    if (action === 'share' && success && !dismissed) onShared?.();
  }

  async function handleAction(action: ShareAction): Promise<void> {
    if (isBlocked || isBusy.current) return;
    isBusy.current = true;
    setPending(action);
    const owner = noteOwner();
    try {
      const message = buildShareCardMessage(card, shareUrl, 'generic');
      await deliverCard(action, message, owner);
    } catch (error) {
      if (!owner.isCurrent()) return;
      void track(ANALYTICS_EVENTS.SHARE_OUTCOME, {
        card_kind: card.kind,
        action,
        outcome: 'failed',
        error_category: analyticsErrorCategory(error),
      });
      toasts.error(t('share.card.failed', 'Couldn’t prepare your card. Try again.'));
    } finally {
      isBusy.current = false;
      setPending(null);
    }
  }

  return { pending, handleAction };
}
