/*
 * Lays the up-or-down rounds on a fixed time grid and translates between a round's coin, length
 * and start and its slug. The start is always a multiple of the length since the epoch, and
 * reading a slug back depends on that. Creating a round derives its title, id, volume and odds
 * from the same three values, so equal input describes the same round.
 */
import { ASSETS, type AssetSymbol, isAsset } from '../tokens/assets.ts';
import { createEvent, DAY, HOUR, MINUTE, type WorldEvent } from './catalogue/worldModel.ts';

/** The short up-or-down rounds: one after the other for each coin and length, without end. */
export const ROUND_LENGTHS = {
  '5m': 5 * MINUTE,
  '15m': 15 * MINUTE,
  '1h': HOUR,
  '4h': 4 * HOUR,
  daily: DAY,
} as const;
export type RoundLength = keyof typeof ROUND_LENGTHS;
/** Seconds. In so short a round, one odd price must not decide. */
const AVERAGED_OVER: Partial<Record<RoundLength, 30 | 60>> = { '5m': 30, '15m': 60 };
export const ROUND_ASSETS = ['BTC', 'ETH', 'SOL', 'XRP'] as const satisfies readonly AssetSymbol[];

/**
 * The position in this list becomes part of each round's id, so reordering ROUND_LENGTHS changes
 * ids.
 */
const lengths = Object.keys(ROUND_LENGTHS) as RoundLength[];

/**
 * Counted from the epoch, so daily rounds begin at midnight UTC and 4h rounds at 0, 4, 8 o'clock
 * and so on.
 */
export const roundStart = (length: RoundLength, at: number): number =>
  Math.floor(at / ROUND_LENGTHS[length]) * ROUND_LENGTHS[length];

export const roundSlug = (asset: string, length: RoundLength, startsAt: number): string =>
  `${asset.toLowerCase()}-updown-${length}-${startsAt / 1000}`;

export function readRoundSlug(
  slug: string,
): { asset: AssetSymbol; length: RoundLength; startsAt: number } | undefined {
  const [, coin = '', length, start] = /^([a-z]+)-updown-(5m|15m|1h|4h|daily)-(\d{9,11})$/.exec(slug) ?? [];
  const asset = coin.toUpperCase();
  const known = lengths.find((candidate) => candidate === length);
  const startsAt = Number(start) * 1000;
  // A start off the grid is refused: for 5m, 1700000100 passes as a multiple of 300 and 1700000101
  // does not. A slug that did not match at all has no known length and ends here too.
  if (!known || !isAsset(asset) || roundStart(known, startsAt) !== startsAt) return undefined;
  return { asset, length: known, startsAt };
}

function label(length: RoundLength, startsAt: number): string {
  // The fixed zone keeps titles the same on every machine and in step with the grid.
  const text = (at: number, options: Intl.DateTimeFormatOptions) =>
    new Date(at).toLocaleString('en-US', { ...options, timeZone: 'UTC' });
  const day = text(startsAt, { month: 'long', day: 'numeric' });
  if (length === 'daily') return `on ${day}`;
  const time = (at: number) => text(at, { hour: 'numeric', minute: '2-digit' }).replace(' ', '');
  return `- ${day}, ${time(startsAt)}-${time(startsAt + ROUND_LENGTHS[length])} UTC`;
}

export function createRound(asset: AssetSymbol, length: RoundLength, startsAt: number): WorldEvent {
  const { name } = ASSETS[asset];
  const title = `${name} Up or Down ${label(length, startsAt)}`;
  // Counts from 1, as it also divides the volume: a 5m round of the second coin gets 15,500.
  const place = Object.keys(ASSETS).indexOf(asset) + 1;
  const volumes = { '5m': 31_000, '15m': 54_000, '1h': 88_000, '4h': 61_000, daily: 143_000 };
  // Every length is a multiple of 300 seconds, so the id's last part is whole. A 15m round of the
  // first coin starting at 1700000100 gets 9, 1, 1 and 5666667, joined to 9115666667.
  return createEvent({
    id: `9${place}${lengths.indexOf(length)}${startsAt / 1000 / 300}`,
    slug: roundSlug(asset, length, startsAt),
    title,
    description: `Resolves to "Up" if the price of ${name} at the end of the round is higher than or equal to its price at the beginning, and to "Down" otherwise.`,
    tags: ['crypto', 'up-or-down', asset.toLowerCase()],
    startsAt,
    endsAt: startsAt + ROUND_LENGTHS[length],
    volume24h: Math.round((volumes[length] ?? 20_000) / place),
    liquidity: 26_000,
    odds: { kind: 'round', asset, averagedOver: AVERAGED_OVER[length] },
    art: `coin:${asset}`,
    markets: [{ question: title, outcomes: ['Up', 'Down'] }],
  });
}
