/** 0.015 → "1.5% fee cashback". */
export function getPosterCashbackLabel(rate: unknown): string | undefined {
  if (typeof rate !== 'number' || !(rate > 0 && rate <= 1)) return undefined;
  return `${Number((rate * 100).toFixed(2))}% fee cashback`;
}

/** Stands before the code, or for itself without one. */
export function getPosterReferralBenefit(code: string | undefined, rate: unknown): string {
  if (!code) return 'Refer friends. Earn rewards.';
  const cashback = getPosterCashbackLabel(rate);
  return cashback ? `${cashback} with` : 'Trade with referral code';
}
