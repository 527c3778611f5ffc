/*
 * Sends one connection the state of up-or-down rounds and, separately, the bets on a single round.
 * Subscribing sends a snapshot and stores each record in `told`; ticks then compare fresh records
 * with the stored ones and send the differences, adding a new snapshot when unseen rounds come up.
 * Messages sent through `tell` share one running sequence. Each connection also registers a pair
 * of functions that the levers call to send it outdated prices or a wrong verdict.
 */
import { type Json, notFound, textsOf } from '../../api.ts';
import { addLever, field } from '../../levers.ts';
import { defineState, type Sandbox } from '../../sandbox.ts';
import { traderAt } from '../../world/markets/crowd.ts';
import { type Resolution, tradesBetween } from '../../world/markets/quotes.ts';
import {
  findRound,
  type Round,
  type RoundRecord,
  roundAt,
  roundRecord,
  verdictOf,
} from '../../world/markets/roundRecords.ts';
import { ROUND_ASSETS, ROUND_LENGTHS, type RoundLength } from '../../world/markets/rounds.ts';
import { quoteOf, resolutionOf } from '../../world/markets/world.ts';
import { ASSETS, type AssetSymbol, assetPrice, isAsset } from '../../world/tokens/assets.ts';
import type { LiveFamily } from './liveFamily.ts';

const PROTOCOL_VERSION = 2;
const HOUR_MS = 3_600_000;
const LENGTHS = Object.keys(ROUND_LENGTHS) as RoundLength[];

/** What moves with the coin's price alone, and what moves with the round's book. */
const PRICE_FIELDS = ['currentPrice', 'priceChangeAbsolute', 'priceChange', 'direction', 'timeRemaining'];
const BOOK_FIELDS = [
  'quotes',
  'upPrice',
  'downPrice',
  'tickSize',
  'hasLiquidity',
  'tradable',
  'tradableReason',
];

/** When a book was looked at is no news. */
const written = (value: unknown) =>
  JSON.stringify(value, (name, inner) => (name === 'updatedAtMs' ? undefined : inner));

/** The fields that differ; what is gone is null. */
function changesOf(before: RoundRecord, after: RoundRecord, names: readonly string[]): Json | undefined {
  const [was, is]: [Json, Json] = [before, after];
  const changed = names.filter((name) => written(was[name]) !== written(is[name]));
  // JSON leaves out undefined values, so a field that disappeared has to be sent as null to be
  // noticed.
  return changed.length > 0 ? Object.fromEntries(changed.map((name) => [name, is[name] ?? null])) : undefined;
}

/** A price as its source writes it: a whole number with 18 decimals. */
const exactText = (price: number) => `${Math.round(price * 1e8)}0000000000`;

/** For each open connection, what sends it news that are wrong. */
interface Mischief {
  sendOldPrices(): void;
  sendFalseVerdict(round: Round): void;
}
const mischiefs = defineState(() => new Set<Mischief>());

/** Up-or-down rounds: a snapshot at each subscription, then what changes, in one sequence for the socket. */
export const roundFeed: LiveFamily = (sandbox, { send, onTick, onClose, origin }) => {
  // Counts for the life of the socket: the first message carries 1, and subscribing again does not
  // start over. Confirmations and live bets bypass `tell` and use no number.
  let sequence = 0;
  let followed: readonly AssetSymbol[] = [];
  // The record last sent for each round, by slug; differences are measured against it.
  const told = new Map<string, RoundRecord>();
  let betsOn: Round | undefined;
  let betsUntil = 0;

  const tell = (type: string, message: Json) => {
    sequence += 1;
    send({ type: `UPDOWN_${type}`, sequence, timestamp: sandbox.now(), ...message });
  };

  /** The running round of each series and the next one. */
  const roundsNow = () =>
    followed
      .filter((asset) => ROUND_ASSETS.some((known) => known === asset))
      .flatMap((asset) =>
        LENGTHS.flatMap((length) => [0, 1].map((away) => roundAt(sandbox, asset, length, away))),
      )
      .filter((round) => round !== undefined);

  function tellNewRounds(rounds: readonly Round[]): void {
    const markets = rounds.map((round) => roundRecord(sandbox, round, origin));
    for (const record of markets) told.set(record.slug, record);
    tell('SNAPSHOT', { markets });
  }

  function tellVerdict(round: Round, resolution: Resolution, isTrue = true): void {
    const { slug, asset, length: timeframe } = round;
    const verdict = verdictOf(round, resolution);
    // A false verdict turns UP into DOWN and anything else into UP. The result is spread last into
    // the message below, so it replaces the outcome inside `verdict`.
    const outcome = isTrue ? verdict.outcome : verdict.outcome === 'UP' ? 'DOWN' : 'UP';
    // Only rounds with averagedOver set get these fields; otherwise the spread adds nothing.
    // exactText turns 0.5 into 50000000 followed by ten zeros.
    const exact = round.odds.averagedOver && {
      targetFullAccuracyValue: exactText(verdict.targetPrice),
      finalFullAccuracyValue: exactText(verdict.finalPrice),
    };
    tell('RESOLVED', { slug, asset, timeframe, lifecycle: 'RESOLVED', ...verdict, ...exact, outcome });
  }

  function tellChanges(before: RoundRecord, round: Round): void {
    const { slug, asset, length: timeframe } = round;
    const after = roundRecord(sandbox, round, origin);
    // Stored while the caller's loop runs over the same map. Replacing the value of an existing
    // key does not make the loop visit it again.
    told.set(slug, after);
    // A transition carries every field that differs, prices and quotes included, so the method
    // returns instead of sending those again. The verdict follows the transition, once a
    // resolution exists.
    if (before.lifecycle !== after.lifecycle) {
      tell('ROUND_TRANSITION', { slug, fields: changesOf(before, after, Object.keys(after)) });
      const resolution = resolutionOf(sandbox, round.market);
      if (resolution) tellVerdict(round, resolution);
      return;
    }
    const book = changesOf(before, after, BOOK_FIELDS);
    if (book) tell('QUOTE', { slug, fields: book });
    // timeRemaining is among the price fields, so without this test the countdown alone could send
    // a message.
    const hasMoved = after.lifecycle === 'OPEN' && before.currentPrice !== after.currentPrice;
    const fields = hasMoved && changesOf(before, after, PRICE_FIELDS);
    if (fields) tell('PRICE', { slug, asset, timeframe, sourceTimestamp: sandbox.now(), fields });
  }

  // Covers all followed coins, also those without rounds. Both sources get the same price, under a
  // pair name instead of a slug.
  function tellPairPrices(at: number): void {
    for (const asset of followed) {
      const markPrice = assetPrice(asset, at);
      for (const source of ['chainlink', 'binance']) {
        const fields = { markPrice, indexPrice: markPrice };
        tell('PRICE', { pair: `${asset}USDT`, source, sourceTimestamp: at, fields });
      }
    }
  }

  function tellBets(): void {
    if (!betsOn) return;
    const { slug, asset, market } = betsOn;
    // Each look begins where the previous one ended, so the window moves on even if it held no
    // bets.
    const since = betsUntil;
    betsUntil = sandbox.now();
    for (const trade of tradesBetween(market, since, betsUntil, 5)) {
      if (trade.side !== 'BUY') continue;
      const { wallet, displayName, pseudonym, image } = traderAt(trade.trader);
      send({
        type: 'LIVE_BET',
        transactionHash: trade.id,
        marketSlug: slug,
        asset: market.tokenIds[trade.outcome],
        assetSymbol: asset,
        side: trade.outcome === 0 ? 'UP' : 'DOWN',
        amount: Number((trade.shares * trade.price).toFixed(2)),
        price: trade.price,
        timestamp: Math.floor(trade.at / 1000),
        proxyWallet: wallet,
        name: displayName,
        pseudonym,
        profileImage: image ? `${origin}${image}` : null,
      });
    }
  }

  onTick(() => {
    if (followed.length > 0) {
      for (const [slug, before] of told) {
        const round = findRound(sandbox, slug);
        // Resolved rounds are no longer compared but stay in `told`, which keeps them from being
        // announced as fresh.
        if (round && !before.isResolved) tellChanges(before, round);
      }
      const fresh = roundsNow().filter(({ slug }) => !told.has(slug));
      if (fresh.length > 0) tellNewRounds(fresh);
      tellPairPrices(sandbox.now());
    }
    // Outside the condition, because bets are followed independently of the rounds.
    tellBets();
  });

  const mischief: Mischief = {
    sendFalseVerdict(round) {
      const { price } = quoteOf(sandbox, round.market);
      // At a price of 0.7 the winner is 0, and the final `false` turns the outcome around. `told`
      // is left alone, so later ticks go on from the true state.
      tellVerdict(round, { winner: price >= 0.5 ? 0 : 1, at: sandbox.now() }, false);
    },
    sendOldPrices() {
      const timestamp = sandbox.now() - HOUR_MS;
      for (const { slug, odds } of roundsNow()) {
        const fields = { currentPrice: assetPrice(odds.asset, timestamp), lifecycle: 'OPEN' };
        // Sent without `tell`: sequence 0 and a timestamp one hour back mark it as older than what
        // the app has, and the real sequence does not advance.
        send({ type: 'UPDOWN_PRICE', sequence: 0, timestamp, sourceTimestamp: timestamp, slug, fields });
      }
    },
  };
  mischiefs(sandbox).add(mischief);
  // Without this the set would keep an entry for every closed connection.
  onClose(() => mischiefs(sandbox).delete(mischief));

  return {
    SUBSCRIBE_UP_OR_DOWN({ assets, protocolVersion }) {
      if (protocolVersion !== PROTOCOL_VERSION) return;
      // Leaving out assets means all of them; names that are not known assets are dropped.
      followed = (assets === undefined ? Object.keys(ASSETS) : textsOf(assets)).filter(isAsset);
      // Records of the previous selection would otherwise still be compared and sent on each tick.
      told.clear();
      send({ type: 'SUBSCRIPTION_CONFIRMED', channel: 'UP_OR_DOWN' });
      tellNewRounds(roundsNow());
    },
    UNSUBSCRIBE_UP_OR_DOWN() {
      followed = [];
      told.clear();
    },
    SUBSCRIBE_LIVE_BETS({ marketSlug }) {
      // One round at a time: a new slug replaces the old one, and an unknown slug ends the bets.
      // Bets made before this moment are not sent.
      betsOn = findRound(sandbox, String(marketSlug));
      betsUntil = sandbox.now();
    },
    UNSUBSCRIBE_LIVE_BETS({ marketSlug }) {
      // An unsubscribe that names another round is ignored, so a late one does not end the bets of
      // the round chosen since.
      if (betsOn?.slug === marketSlug) betsOn = undefined;
    },
  };
};

export function roundFeedLevers(sandbox: Sandbox): void {
  addLever(sandbox, {
    path: '/rounds/old-prices',
    name: 'Send old round prices',
    about: 'Every app gets the round prices of an hour ago, after the newer ones that it already has.',
    fields: {},
    run() {
      // Taking the function out of its object works because it relies on the closure and not on
      // `this`.
      for (const { sendOldPrices } of mischiefs(sandbox)) sendOldPrices();
      return { message: 'The old prices are sent.' };
    },
  });

  addLever(sandbox, {
    path: '/rounds/false-verdict',
    name: 'Send a false verdict',
    about:
      'Every app hears that a round which is still running has ended, with an outcome against its own prices.',
    fields: { round: field.text('Round', { example: 'btc-updown-5m-1767225600' }) },
    run({ round: slug }) {
      const round = findRound(sandbox, slug);
      if (!round) throw notFound('This round');
      // Reaches every open connection, whether or not it follows rounds; the old prices above go
      // only to those that do.
      for (const { sendFalseVerdict } of mischiefs(sandbox)) sendFalseVerdict(round);
      return { message: 'The false verdict is sent.' };
    },
  });
}
