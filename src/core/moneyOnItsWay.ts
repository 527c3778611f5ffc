/**
 * Money that has left one place and of whose end the person has not heard, whatever moves it. The portfolio names each,
 * so that nobody has to remember where they sent it.
 */
export interface MoneyOnItsWay {
  /** The same for as long as it is on its way. */
  id: string;
  /** From where to where, without the amount: "USDC on Base → Cash". */
  title: string;
  /** What has left, as the person knows it: "25.00 USDC", "$25.00". Hidden with the balances, so name it nowhere else. */
  amount?: string;
  /**
   * "unfinished": the person has a step left to do. "returned": it is back, perhaps in another form than it left.
   * "undone": it didn't go through, and nobody has to do anything. "stuck": only support can go on. "unclear": it left so
   * long ago that nobody can tell any more.
   */
  stage: 'moving' | 'unfinished' | 'returned' | 'undone' | 'stuck' | 'unclear';
  /** What there is to say about it in a few words: what happens next, or what to do. */
  detail: string;
  /** The next step, on the button. */
  action: string;
  /** Opens its receipt, with the reference and the next step. */
  open: () => void;
  /** The person has seen it: for one that has ended, or of whose end nobody may ever hear. */
  onDismiss?: () => void;
}
