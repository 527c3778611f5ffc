/** What tells a HIP-4 event about an asset's price from one about anything else. */
export interface Hip4PriceFacts {
  description?: string | null;
  type?: string;
  priceBinary?: unknown;
  priceTouch?: unknown;
  priceBucket?: unknown;
  markets: readonly { backendPayoff?: { kind: string } | null }[];
}

const pricePayoffs = new Set(['binary_at_time', 'binary_touch', 'scalar']);

/** A threshold at expiry, a touch or a range. The event's own word counts first, then how it pays. */
export function isHip4PriceEvent(event: Hip4PriceFacts): boolean {
  const category = readCategory(event.description ?? '');
  if (category) return category === 'price';
  const payoff = event.markets[0]?.backendPayoff;
  if (payoff) {
    return pricePayoffs.has(payoff.kind) || (payoff.kind === 'categorical' && Boolean(event.priceBucket));
  }
  return Boolean(
    (event.type === 'priceBinary' && event.priceBinary) ||
      (event.type === 'priceTouch' && event.priceTouch) ||
      event.priceBucket,
  );
}

/** Descriptions can end in "metadata=category:price|…". */
function readCategory(description: string): string | undefined {
  const [, metadata] = description.split('metadata=');
  const prefix = 'category:';
  const piece = metadata?.split('|').find((text) => text.startsWith(prefix));
  return piece?.slice(prefix.length).trim();
}
