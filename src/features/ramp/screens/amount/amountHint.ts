import type { Translate } from '@/ui/language';

interface AmountLimits {
  minimumAmount?: number;
  maximumAmount?: number;
}

interface AmountHint {
  text: string;
  /** The amount lies outside. */
  isProblem: boolean;
}

/** What to say about the limits of a way to pay, for the amount that is typed. */
export function getAmountHint(
  amount: string,
  { minimumAmount: least, maximumAmount: most }: AmountLimits,
  money: (value: number) => string,
  t: Translate,
): AmountHint | undefined {
  const value = Number(amount);
  if (least && value > 0 && value < least) {
    return {
      text: t('ramp.amount.tooLow', 'The minimum is {{amount}}', { amount: money(least) }),
      isProblem: true,
    };
  }
  if (most && value > most) {
    return {
      text: t('ramp.amount.tooHigh', 'The maximum is {{amount}}', { amount: money(most) }),
      isProblem: true,
    };
  }
  if (least && most) {
    const limits = { least: money(least), most: money(most) };
    return { text: t('ramp.amount.range', 'From {{least}} to {{most}}', limits), isProblem: false };
  }
  if (least) {
    return { text: t('ramp.amount.from', 'From {{amount}}', { amount: money(least) }), isProblem: false };
  }
  if (most) {
    return { text: t('ramp.amount.upTo', 'Up to {{amount}}', { amount: money(most) }), isProblem: false };
  }
  return undefined;
}
