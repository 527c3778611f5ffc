import { type Href, router } from 'expo-router';
import { getComboPickReplacementRoute } from '@/features/combos/draft/comboLauncher';
import type { ComboDraftPick } from '@/features/combos/draft/comboPick';
import { ComboReviewContent } from '@/features/combos/review/ComboReviewContent';
import { closeActionModalRoute } from '@/features/trade/closeActionModalRoute';
import { leaveFor } from '@/frame/leaveFor';

/** The ticket of the combo draft. It has no payload: the draft is the device's. */
export function ComboReviewInputActionRoute() {
  const close = () => closeActionModalRoute();
  function replacePick(pick: ComboDraftPick): void {
    const route = getComboPickReplacementRoute(pick);
    leaveFor(close, () => router.push(route as Href));
  }
  return <ComboReviewContent onClose={close} onContinueBrowsing={close} onReplacePick={replacePick} />;
}
