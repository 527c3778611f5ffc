import type { UpOrDownMarket } from '@/core/rounds/round';
import { shareLink } from '@/features/share/shareLink';
import { haptics } from '@/ui/haptics';
import { t } from '@/ui/language';

/** Offers the round's link to the phone's other apps. Nothing happens before the round is there. */
export async function shareRound(round: UpOrDownMarket | null | undefined): Promise<void> {
  if (!round) return;
  haptics.tap();
  const title = t('upOrDown.detail.marketTitle', '{{asset}} up or down · {{interval}}', {
    asset: round.asset,
    interval: round.candleInterval,
  });
  // Whoever closes the share sheet has not met a failure.
  await shareLink(title, { type: 'upOrDown', slug: round.slug }).catch(() => undefined);
}
