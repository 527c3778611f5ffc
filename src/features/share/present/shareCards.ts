/*
 * Turns the press of a share button into an open share sheet. The exported functions wrap their
 * input in a callback that imports the fitting card module and builds the card, and hand it to
 * openCard. That notes whose session it is, reads the user's name and avatar, awaits the card and
 * opens the sheet if the session is still the same. Failures on the way end in a toast, so callers
 * need no catch.
 */
import { useAuthStore } from '@/core/auth/authStore';
import { noteOwner } from '@/core/session/owner';
import { toasts } from '@/core/toasts';
import { t } from '@/ui/language';
import type { ComboShareInput } from '../cards/comboCard';
import type { MarketSignalShareInput } from '../cards/marketSignalCard';
import type { PositionShareInput } from '../cards/positionCard';
import type { RecordShareInput } from '../cards/recordCard';
import type { ShareCardModel, ShareCardSource } from '../cards/shareCard';
import type { SocialProfileShareInput } from '../cards/socialProfileCard';
import type { SocialTradeShareInput } from '../cards/socialTradeCard';
import type { TradeShareInput } from '../cards/tradeCard';
import { presentShareCard } from './presentShareCard';

/**
 * What the share buttons call, with the figures that stand beside them at that moment. What makes a card loads with the
 * first press.
 */

export const sharePosition = (position: PositionShareInput) =>
  openCard(async (sharer) => {
    const { createPredictionPositionShareCard } = await import('../cards/positionCard');
    return createPredictionPositionShareCard(position, sharer);
  });

/**
 * The card gets the sharer's name without the avatar. The sheet still gets both, since no options
 * are passed to openCard.
 */
export const shareTrade = (trade: TradeShareInput, campaign: string) =>
  openCard(async ({ username }) => {
    const { createPredictionTradeShareCard } = await import('../cards/tradeCard');
    return createPredictionTradeShareCard(trade, { username, campaign });
  });

/**
 * The card is built without the sharer, whose name and avatar reach the sheet through openCard's
 * default.
 */
export const shareCombo = (combo: ComboShareInput) =>
  openCard(async () => {
    const { createComboShareCard } = await import('../cards/comboCard');
    return createComboShareCard(combo);
  });

export const shareRecord = (record: RecordShareInput) =>
  openCard(async (sharer) => {
    const { createPredictionRecordShareCard } = await import('../cards/recordCard');
    return createPredictionRecordShareCard(record, sharer);
  });

/** A market or a game, with what the crowd thinks of it. */
export const shareMarketSignal = (market: MarketSignalShareInput) =>
  openCard(async (sharer) => {
    const { createMarketSignalShareCard } = await import('../cards/marketSignalCard');
    return createMarketSignalShareCard(market, sharer);
  });

/** `onShared` is called when the card has gone out, and only then. */
export const shareSocialTrade = (trade: SocialTradeShareInput, onShared: () => void) =>
  openCard(
    async () => {
      const { createSocialTradeShareCard } = await import('../cards/socialTradeCard');
      return createSocialTradeShareCard(trade);
    },
    { username: trade.authorHandle || undefined, onShared },
  );

/**
 * Options are passed even when the profile has no username: `{ username: undefined }` still keeps
 * openCard from naming the sharer instead.
 */
export const shareSocialProfile = (profile: SocialProfileShareInput) =>
  openCard(
    async () => {
      const { createSocialProfileShareCard } = await import('../cards/socialProfileCard');
      return createSocialProfileShareCard(profile);
    },
    { username: profile.username || undefined },
  );

type Sharer = Pick<ShareCardSource, 'username' | 'avatarUrl'>;

/** Never throws. The options name the person who shares unless the card is about somebody else. */
async function openCard(
  createCard: (sharer: Sharer) => Promise<ShareCardModel>,
  options?: Parameters<typeof presentShareCard>[1],
): Promise<void> {
  // Has to come before the first await, or a change of session while the card loads would go
  // unnoticed.
  const owner = noteOwner();
  const { userName: username, avatar: avatarUrl } = useAuthStore.getState().user ?? {};
  const sharer = { username, avatarUrl };
  try {
    const card = await createCard(sharer);
    // If the session has changed by now, the card is dropped without a toast. `??` replaces the
    // sharer as a whole, so options with a username alone bring no avatar.
    if (owner.isCurrent()) await presentShareCard(card, options ?? sharer);
  } catch {
    // Reached by a failed import, by a card that cannot be built and, because presentShareCard is
    // awaited inside the try, by a sheet that fails to open.
    toasts.error(t('share.card.failed', 'Couldn’t prepare your card. Try again.'));
  }
}
