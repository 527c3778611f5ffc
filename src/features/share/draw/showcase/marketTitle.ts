/** "above $100,000" belongs together. */
const LIMIT = /\s+(above|below)\s+(?=\$[\w.,]+)/i;
const AMOUNT = /\$[\w.,]+/;

interface MarketTitle {
  before: string;
  /** Stands out. */
  amount: string;
  after: string;
}

/** What a market's question turns on is its first amount. `cut` shortens what has no room. */
export function splitMarketTitle(title: string, cut = (text: string) => text): MarketTitle {
  const text = cut(title.replace(LIMIT, '\n$1 '));
  const amount = text.match(AMOUNT)?.[0] ?? '';
  const start = amount ? text.indexOf(amount) : text.length;
  return { before: text.slice(0, start), amount, after: text.slice(start + amount.length) };
}
