export interface PriceChange {
  isUp: boolean;
  percentage?: number;
  value?: number;
}

/** "↑ 2.5%", or the change in value when there is no percentage. */
export function priceChangeText({ isUp, percentage, value = 0 }: PriceChange): string {
  const amount = percentage ? `${Math.abs(percentage).toFixed(1)}%` : Math.abs(value).toFixed(2);
  return `${isUp ? '↑' : '↓'} ${amount}`;
}

/** "99+" beyond the cap. */
export function countText(count: number, cap = 99): string {
  return count > cap ? `${cap}+` : String(count);
}
