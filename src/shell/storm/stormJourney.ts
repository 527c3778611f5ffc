import type { MoneyJourney } from '@test/unanswered';

/**
 * A way in which the app moves money, as the storm walks it: again and again, in one app or in one that was closed in
 * between. So `open` gives nothing to the person, or they would seem to have paid less; `prepare` does. Whatever screen
 * it belongs to, `paid` counts from the same beginning, also once that screen has gone.
 */
export interface StormJourney extends MoneyJourney {
  /** What one movement takes, in the unit of `paid`. It may differ by a third, as prices move. */
  amount: number;
  /**
   * True: once it is done there is nothing more to do, as after a claim. Otherwise the person has enough for three, and
   * the last step can be used again.
   */
  isOnce?: boolean;
  /** True: nothing is said of what is done, as when a cancelled order just goes from its list. Only with `isOnce`. */
  isSilent?: boolean;
}
