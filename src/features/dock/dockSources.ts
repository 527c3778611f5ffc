import type { ComboTrayModel } from './combo/comboTrayModel';
import type { DockGame, DockRound } from './middle/dockSelectors';

// What the docks take from other parts of the app. Combos, games and rounds have no screens yet, so these answer
// with nothing, and the docks draw nothing for them.

export interface DockCombo {
  model: ComboTrayModel;
  pickCount: number;
  /** Opens the review. */
  onPress: () => void;
}

/** The person's combo draft, unless something covers the dock. */
export function useDockCombo(_visible: boolean): DockCombo | null {
  return null;
}

/** The games that are being played. */
export function useDockLiveGames(_enabled: boolean): readonly DockGame[] | undefined {
  return undefined;
}

/** The round of a slug. While a new one loads, this may still be the one before. */
export function useDockRound(_slug: string, _enabled: boolean): DockRound | undefined {
  return undefined;
}
