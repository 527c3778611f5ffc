/** A description is prose, or fields: "class:priceBinary|underlying:BTC|expiry:20250315-1400|targetPrice:100000". */

type Description = string | null | undefined;

interface Hip4PriceInfo {
  underlying: string;
  expiry?: string;
  period: string | null;
}

/** Will the underlying be above the target at expiry? */
export interface Hip4PriceBinaryInfo extends Hip4PriceInfo {
  targetPrice: string;
}

/** A question whose outcomes are the price ranges below, between and above its thresholds. */
export interface Hip4PriceBucketInfo extends Hip4PriceInfo {
  priceThresholds: string[];
}

/** The fields by key. Pieces that are no field are left out; null when nothing is left. */
export function parseHip4Description(description: Description): Record<string, string> | null {
  const fields = (description ?? '').split('|').flatMap((piece) => {
    const colon = piece.indexOf(':');
    const key = piece.slice(0, Math.max(colon, 0)).trim();
    return key ? [[key, piece.slice(colon + 1).trim()] as const] : [];
  });
  return fields.length > 0 ? Object.fromEntries(fields) : null;
}

export function getHip4PriceBinaryInfo(description: Description): Hip4PriceBinaryInfo | null {
  const { class: kind, underlying, targetPrice, expiry, period } = parseHip4Description(description) ?? {};
  if (kind !== 'priceBinary' || !underlying || !targetPrice) return null;
  return { underlying, targetPrice, expiry, period: period ?? null };
}

export function getHip4PriceBucketInfo(description: Description): Hip4PriceBucketInfo | null {
  const fields = parseHip4Description(description) ?? {};
  const { class: kind, underlying, expiry, period } = fields;
  const priceThresholds = (fields.priceThresholds ?? '')
    .split(',')
    .map((threshold) => threshold.trim())
    .filter(Boolean);
  if (kind !== 'priceBucket' || !underlying || priceThresholds.length === 0) return null;
  return { underlying, priceThresholds, expiry, period: period ?? null };
}
