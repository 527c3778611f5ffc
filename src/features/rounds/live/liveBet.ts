import { readFeedTime } from '@/core/realtime/feedTime';
import type { TransportMessage } from '@/core/realtime/NuvraTransport';
import { isRecord, parseNumeric, readText } from '@/core/records';
import { t } from '@/ui/language';

/** A bet that somebody has just placed on a round. */
export interface UpOrDownLiveBet {
  id: string;
  marketSlug: string;
  /** The ticker. */
  asset: string;
  side: string;
  /** Dollars. */
  amount: number | undefined;
  price: number | undefined;
  /** Milliseconds. */
  timestamp: number;
  user: { address: string; displayName: string; avatar: string | undefined };
}

const trimmed = (value: unknown) => readText(readText(value)?.trim());

/** The round that a bet names, under whichever of its names. */
export const getLiveBetRound = ({ marketSlug, slug, eventSlug }: TransportMessage): string | undefined =>
  readText(marketSlug) ?? readText(slug) ?? readText(eventSlug);

export function toLiveBet(message: TransportMessage): UpOrDownLiveBet {
  const { transactionHash, asset, assetSymbol, amount, price } = message;
  const user = isRecord(message.user) ? message.user : {};
  const marketSlug = readText(message.marketSlug) ?? 'unknown';
  const timestamp = readFeedTime(message.timestamp) ?? Number.NaN;
  const side = readText(message.side) ?? '';
  const token = readText(asset) ?? '';
  const ticker = /^[a-z\d]+(?=-)/i.exec(getLiveBetRound(message) ?? '')?.[0].toUpperCase();
  const origin = readText(transactionHash) ?? `${marketSlug}-${timestamp}`;
  return {
    id: `${origin}-${token}-${side}`,
    marketSlug,
    asset: readText(assetSymbol) ?? ticker ?? token,
    side,
    amount: parseNumeric(amount),
    price: parseNumeric(price),
    timestamp,
    user: {
      address: readText(message.proxyWallet) ?? readText(user.address) ?? 'Unknown',
      displayName:
        trimmed(message.name) ??
        trimmed(message.pseudonym) ??
        readText(user.displayName) ??
        t('upOrDown.live.anonymous', 'Anonymous'),
      avatar: readText(message.profileImage) ?? readText(user.avatar),
    },
  };
}
