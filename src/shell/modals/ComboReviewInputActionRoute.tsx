import { type Href, router } from 'expo-router';
import { noteOwner, runLater } from '@/core/session/owner';
import { getComboPickReplacementRoute } from '@/features/combos/draft/comboLauncher';
import type { ComboDraftPick } from '@/features/combos/draft/comboPick';
import { ComboReviewContent } from '@/features/combos/review/ComboReviewContent';
import { closeActionModalRoute } from '@/features/trade/closeActionModalRoute';

const MODAL_GONE_MS = 300;

/** The ticket of the combo draft. It has no payload: the draft is the device's. */
export function ComboReviewInputActionRoute() {
  const close = () => closeActionModalRoute();
  function replacePick(pick: ComboDraftPick): void {
    const route = getComboPickReplacementRoute(pick);
    close();
    runLater(noteOwner(), MODAL_GONE_MS, () => router.push(route as Href));
  }
  return <ComboReviewContent onClose={close} onContinueBrowsing={close} onReplacePick={replacePick} />;
}
