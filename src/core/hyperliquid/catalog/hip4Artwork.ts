import { COIN_IMAGES_URL, OUTCOME_IMAGES_URL } from '../endpoints';
import type { Hip4Event, Hip4OutcomeMarket } from './hip4Event';

/** Where to look for a picture, and where else. Both are absent when there is none. */
export interface ArtworkSources {
  primaryUrl?: string;
  fallbackUrl?: string;
}

/** The coins that have a picture of their own beside the exchange's icon. */
const PICTURED_COINS = new Set(['BTC', 'ETH', 'SOL', 'HYPE', 'ZEC']);

/** "BTC", or "xyz:TSLA" for what trades on another dex. */
const ASSET_SYMBOL = /^(?:([A-Z0-9_-]{1,20}):)?([A-Z0-9_-]{1,20})$/;

/** Outcomes of this venue have pictures. */
export const hasOutcomeArtwork = ({ venue }: Pick<Hip4OutcomeMarket, 'venue'>): boolean =>
  venue?.trim().toLowerCase() === 'out';

export function getOutcomeEntityArtworkUrl(kind: 'question' | 'outcome', id: number): string | undefined {
  return Number.isSafeInteger(id) && id >= 0 ? `${OUTCOME_IMAGES_URL}/${kind}/${id}.png` : undefined;
}

export function getHip4ArtworkSources(symbol: string | null | undefined): ArtworkSources {
  const [, dex, coin] = ASSET_SYMBOL.exec(symbol?.trim().toUpperCase() ?? '') ?? [];
  if (!coin) return {};
  const name = dex ? `${dex.toLowerCase()}:${coin}` : coin;
  const icon = `${COIN_IMAGES_URL}/${encodeURIComponent(name)}.svg`;
  if (dex || !PICTURED_COINS.has(coin)) return { primaryUrl: icon };
  return { primaryUrl: `${OUTCOME_IMAGES_URL}/tokens/${coin.toLowerCase()}.webp`, fallbackUrl: icon };
}

/** The coin that the event asks about; otherwise the picture of the question or outcome itself. */
export function getHip4EventArtworkSources(event: Hip4Event): ArtworkSources {
  const { priceBinary, priceTouch, priceBucket, markets } = event;
  const underlying = (priceBinary ?? priceTouch ?? priceBucket)?.underlying;
  if (underlying?.trim()) return getHip4ArtworkSources(underlying);
  const [, kind, number] = /^(question|outcome)-(\d+)$/.exec(event.id) ?? [];
  if (!kind || !markets.some(hasOutcomeArtwork)) return {};
  if (kind === 'outcome') return { primaryUrl: getOutcomeEntityArtworkUrl('outcome', Number(number)) };
  const [first] = markets;
  return {
    primaryUrl: getOutcomeEntityArtworkUrl('question', Number(number)),
    fallbackUrl: first && getOutcomeEntityArtworkUrl('outcome', first.outcomeId),
  };
}
