/** The largest figures in which all of an amount fits a narrow screen: none of its digits may be cut off. */
export function amountVariant(text: string) {
  if (text.length <= 12) return 'balanceMega';
  if (text.length <= 18) return 'balanceBig';
  return text.length <= 22 ? 'balance' : 'balanceSmall';
}
