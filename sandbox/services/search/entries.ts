/*
 * Turns markets, games, leagues, price rounds and traders into one flat list of search entries.
 * `entriesOf` gathers them and leaves the building to a function per kind of event, which shares
 * `common` for the entry and `commonRow` for its row. An entry carries the words, facets and
 * numbers to search by; its `row` function makes the answer when called. `searchEntries` wraps
 * that function, so that each row passes through `withoutSome` first. Nothing is kept between
 * calls: the list is built anew from the sandbox's world and clock.
 */
import type { Sandbox } from '../../sandbox.ts';
import { withGaps } from '../../world/gaps.ts';
import { LEAGUES, leagueById, SPORTS } from '../../world/markets/catalogue/leagues.ts';
import { tagLabel } from '../../world/markets/catalogue/tags.ts';
import type { WorldEvent, WorldMarket } from '../../world/markets/catalogue/worldModel.ts';
import { listedEvents } from '../../world/markets/eventLists.ts';
import { roundPrice } from '../../world/markets/roundPrice.ts';
import { findRound } from '../../world/markets/roundRecords.ts';
import { comboEligibility, eventImage, eventStatus, type View } from '../../world/markets/unified.ts';
import { allEvents, isTrading, quoteOf } from '../../world/markets/world.ts';
import { ASSETS } from '../../world/tokens/assets.ts';
import { allRecords } from '../../world/traders/records.ts';

/** One thing that can be found: by which words and filters, and the row that is answered for it. */
export interface Entry {
  scope: 'markets' | 'sports' | 'up_or_down' | 'traders';
  /** In lower case. */
  text: string;
  /**
   * At most one value for each facet. A missing key means that the entry has none, as traders have
   * no facets at all.
   */
  facets: Partial<Record<FacetKey, string>>;
  volume: number;
  /**
   * Leagues and traders have no time of their own: they start at 0 and end at infinity, so a
   * comparison with the present finds them begun and not over.
   */
  startsAt: number;
  endsAt: number;
  /** Whoever holds one of these tokens holds a position in it. */
  tokenIds: readonly string[];
  /** The ids that the app saves it under. */
  bookmarks: readonly string[];
  /**
   * A function, so that the outcomes, with their quotes and combo lookups, are worked out only for
   * the rows that are wanted.
   */
  row(): Row;
}
/**
 * The named fields are those that each kind of entry sets. The rest differ by type and fall under
 * the index signature.
 */
interface Row {
  id: string;
  type: string;
  title: string;
  action: Record<string, unknown>;
  [field: string]: unknown;
}

export const FACET_KEYS = ['platforms', 'sports', 'leagues', 'marketTypes', 'statuses'] as const;
export type FacetKey = (typeof FACET_KEYS)[number];

/**
 * Turns the world's statuses into the words used in the `statuses` facet, where an active event is
 * `open`. Games and rounds do not use this; they choose between `open` and `live` by the clock.
 */
const STATUSES = { active: 'open', closed: 'closed', resolved: 'resolved' } as const;
const textOf = (...words: readonly string[]) => words.join(' ').toLowerCase();
/**
 * Rounding removes floating-point noise: `1 - 0.9` is 0.09999999999999998, and this gives 0.1.
 */
const opposite = (price: number) => Number((1 - price).toFixed(4));

/** Everything that the app can open, from the same world as all its screens. Rows say what is known of it. */
export const searchEntries = (sandbox: Sandbox, view: View): Entry[] =>
  entriesOf(sandbox, view).map((entry) => ({ ...entry, row: () => withoutSome(entry.row()) }));

/**
 * `id`, `type`, `title` and `action` are not in the list, as a row cannot be shown or opened
 * without them. The row's id goes along as the key.
 */
const withoutSome = (row: Row): Row =>
  withGaps(row, row.id, {
    subtitle: undefined,
    imageUrl: undefined,
    badge: undefined,
    platform: undefined,
    status: undefined,
    volume24h: undefined,
    liquidity: undefined,
    quickOutcomes: undefined,
  });

function entriesOf(sandbox: Sandbox, view: View): Entry[] {
  const now = sandbox.now();
  // These events supply only the games and the rounds below. What has ended is dropped here, which
  // is why those entries need no status for being over.
  const events = allEvents(sandbox).filter(
    ({ platform, endsAt }) => platform === 'polymarket' && endsAt > now,
  );
  const games = new Map<string, WorldEvent>();
  for (const event of events) {
    // A game's side bets stand in an event of their own; the first one has the winner.
    if (event.odds.kind === 'game' && !games.has(event.odds.game.gameId))
      games.set(event.odds.game.gameId, event);
  }
  // Games and rounds are filtered out of the listed events because they get entries of their own
  // further down; otherwise they would be found twice.
  return [
    ...listedEvents(sandbox, ['polymarket', 'hyperliquid'])
      .filter(({ odds }) => odds.kind !== 'game' && odds.kind !== 'round')
      .map((event) => marketEntry(sandbox, event, view)),
    ...[...games.values()].map((event) => gameEntry(sandbox, event, view)),
    ...LEAGUES.map(
      (league): Entry => ({
        scope: 'sports',
        text: textOf(league.name, league.id, league.sport, 'league'),
        facets: { sports: league.sport, leagues: league.id },
        volume: 0,
        startsAt: 0,
        endsAt: Number.POSITIVE_INFINITY,
        tokenIds: [],
        bookmarks: [`sports:league:${league.id}`],
        row: () => ({
          id: `league:${league.id}`,
          type: 'sports_league',
          title: league.name,
          subtitle: sportName(league.sport),
          badge: 'League',
          action: { type: 'open_sports_league', leagueId: league.id },
        }),
      }),
    ),
    ...events.filter(({ odds }) => odds.kind === 'round').map((event) => roundEntry(sandbox, event, view)),
    ...allRecords(sandbox).map(({ trader, volumeUsd, closed, winRate }): Entry => {
      // A display name hides the pseudonym in the title, so the search text holds both, and the
      // wallet too.
      const title = trader.displayName ?? trader.pseudonym;
      return {
        scope: 'traders',
        text: textOf(title, trader.pseudonym, trader.wallet, 'trader wallet'),
        facets: {},
        volume: volumeUsd,
        startsAt: 0,
        endsAt: Number.POSITIVE_INFINITY,
        tokenIds: [],
        bookmarks: [`trader:${trader.wallet}`],
        row: () => ({
          id: trader.wallet,
          type: 'trader',
          title,
          subtitle: `${Math.round(winRate)}% right in ${closed.length} calls`,
          ...(trader.image && { imageUrl: `${view.origin}${trader.image}` }),
          action: { type: 'open_trader', address: trader.wallet },
        }),
      };
    }),
  ];
}

const sportName = (id: string) => SPORTS.find((sport) => sport.id === id)?.name ?? id;

function marketEntry(sandbox: Sandbox, event: WorldEvent, view: View): Entry {
  const status = STATUSES[eventStatus(sandbox, event)];
  // The first tag that names a league files the event under that league and its sport, as futures.
  // Without one, those three facets are left out.
  const league = event.tags.map(leagueById).find(Boolean);
  const open = event.markets.filter((market) => isTrading(sandbox, market));
  // Set only when the event has exactly one market and that market is trading. An event with two
  // markets of which one is open leaves it undefined, so the row names that market instead of
  // showing its two sides.
  const [single] = event.markets.length === 1 ? open : [];
  return {
    ...common(event, status),
    scope: 'markets',
    text: textOf(event.title, ...event.tags.map(tagLabel), ...event.markets.map(({ question }) => question)),
    facets: {
      platforms: event.platform,
      statuses: status,
      ...(league && { sports: league.sport, leagues: league.id, marketTypes: 'futures' }),
    },
    // A single market shows both its sides. Otherwise the first outcome of each open market is
    // taken, and the two nearest to even stay: of 0.9, 0.45 and 0.3, these are 0.45 and 0.3. The
    // `id` follows the spread and is prefixed with the platform.
    row: () => ({
      ...commonRow(event, view),
      id: `${event.platform}:${event.id}`,
      type: 'market',
      platform: event.platform,
      subtitle: tagLabel(event.tags[0] ?? 'general'),
      status,
      quickOutcomes: single
        ? bothOutcomes(sandbox, single, view)
        : open
            .map((market) => outcomeOf(sandbox, market, 0, view, market.groupItemTitle ?? market.question))
            .sort((one, other) => Math.abs(one.price - 0.5) - Math.abs(other.price - 0.5))
            .slice(0, 2),
      action: { type: 'open_prediction', platform: event.platform, slug: event.slug },
    }),
  };
}

function gameEntry(sandbox: Sandbox, event: WorldEvent, view: View): Entry {
  if (event.odds.kind !== 'game') throw new Error('This is no game');
  const { gameId, league: leagueId } = event.odds.game;
  const league = leagueById(leagueId);
  // Events that are over never get here, since `entriesOf` has filtered them, so having begun is
  // enough to be live.
  const status = event.startsAt <= sandbox.now() ? 'live' : 'open';
  // `bookmarks` must follow the spread: it replaces the market ids from `common` with the id of
  // the game.
  return {
    ...common(event, status),
    scope: 'sports',
    text: textOf(event.title, leagueId, league?.name ?? '', league?.sport ?? '', 'game'),
    facets: {
      platforms: event.platform,
      sports: league?.sport,
      leagues: leagueId,
      marketTypes: 'games',
      statuses: status,
    },
    bookmarks: [`sports:game:${gameId}`],
    row: () => ({
      ...commonRow(event, view),
      id: `sports:game:${gameId}`,
      type: 'sports_game',
      platform: event.platform,
      subtitle: league?.name,
      status,
      ...(status === 'live' && { reason: 'live' }),
      quickOutcomes: event.markets
        .filter((market) => isTrading(sandbox, market))
        .flatMap((market) => {
          // Only the market on the winner gives quick outcomes; other kinds of bet on the game are
          // passed over.
          if (market.sports?.marketType !== 'moneyline') return [];
          // Without `negRisk`, one market has the two teams as its two outcomes. With it, each
          // result has its own yes-or-no market, so only side 0 of each is taken and labelled with
          // the market's name.
          if (!market.negRisk) return bothOutcomes(sandbox, market, view);
          const name = market.groupItemTitle ?? market.question;
          // A name such as `Draw (A vs. B)` is shortened to `Draw`.
          return [outcomeOf(sandbox, market, 0, view, name.startsWith('Draw') ? 'Draw' : name)];
        }),
      action: { type: 'open_sports_game', gameId },
    }),
  };
}

function roundEntry(sandbox: Sandbox, event: WorldEvent, view: View): Entry {
  // The event alone lacks the asset and the length, so the round's record is looked up by the slug
  // that both share.
  const round = findRound(sandbox, event.slug);
  if (!round) throw new Error('This is no round');
  const { market } = round;
  const { asset, length, odds } = round;
  const hasBegun = event.startsAt <= sandbox.now();
  const status = hasBegun ? 'live' : 'open';
  const { price } = quoteOf(sandbox, market);
  // Prices are read while the entry is built, not when `row` is called, so both prices and their
  // difference belong to the same list.
  const currentPrice = roundPrice(odds, sandbox.now());
  // The target is the price at the moment the round began. Before that there is none, so the
  // target and the difference are null. With a start at 100 and a price of 101 now, `priceDelta`
  // is 1.
  const targetPrice = hasBegun ? roundPrice(odds, event.startsAt) : null;
  return {
    ...common(event, status),
    scope: 'up_or_down',
    text: textOf(event.title, asset, length, 'round'),
    facets: { platforms: 'up_or_down', statuses: status },
    // `title` must come after the spread to replace the event's own. `candleEndTime` is in
    // seconds, while `endsAt` is in milliseconds.
    row: () => ({
      ...commonRow(event, view),
      id: event.slug,
      type: 'up_or_down_market',
      platform: 'up_or_down',
      title: `${ASSETS[asset].name} Up or Down`,
      subtitle: `${asset} · ${length} round`,
      badge: 'Up or Down',
      status,
      ...(hasBegun && { reason: 'live' }),
      upOrDown: {
        asset,
        assetName: ASSETS[asset].name,
        timeframe: length,
        currentPrice,
        targetPrice,
        priceDelta: targetPrice === null ? null : currentPrice - targetPrice,
        upProbability: price,
        downProbability: opposite(price),
        candleEndTime: event.endsAt / 1000,
      },
      quickOutcomes: bothOutcomes(sandbox, market, view),
      action: { type: 'open_up_or_down', slug: event.slug },
    }),
  };
}

/**
 * Volume counts only while the event is open or live. A closed or resolved one gets 0 here, though
 * its row still tells the real `volume24h`.
 */
const common = (
  { id, slug, platform, volume24h, startsAt, endsAt, markets }: WorldEvent,
  status: string,
) => ({
  volume: status === 'open' || status === 'live' ? volume24h : 0,
  startsAt,
  endsAt,
  tokenIds: markets.flatMap(({ tokenIds }) => tokenIds),
  bookmarks: [platform === 'hyperliquid' ? `hyperliquid:${id}` : `market:${id}`, slug],
});

const commonRow = (event: WorldEvent, view: View) => ({
  title: event.title,
  imageUrl: `${view.origin}${eventImage(event)}`,
  volume24h: event.volume24h,
  liquidity: event.liquidity,
});

/**
 * The `as const` keeps the sides typed as 0 and 1, which `outcomeOf` demands.
 */
const bothOutcomes = (sandbox: Sandbox, market: WorldMarket, view: View) =>
  ([0, 1] as const).map((side) => outcomeOf(sandbox, market, side, view, market.outcomes[side]));

/** An outcome with the token that it is bought by. */
function outcomeOf(sandbox: Sandbox, market: WorldMarket, side: 0 | 1, view: View, label: string) {
  // The quote is for side 0, and side 1 is its complement: 0.62 on the first leaves 0.38 on the
  // second. The two therefore add up to 1.
  const { price: first } = quoteOf(sandbox, market);
  const price = side === 0 ? first : opposite(first);
  // Combos are looked up only when the view asks for them; otherwise the combo fields are left
  // out.
  const combo = view.includeCombos ? comboEligibility(sandbox, market) : undefined;
  const other = side === 0 ? 1 : 0;
  // Outcomes on hyperliquid carry neither token ids nor combo fields.
  const isHip4 = market.event.platform === 'hyperliquid';
  const outcome = {
    id: `${market.id}:${side}`,
    label,
    probability: price,
    price,
    marketId: market.id,
    conditionId: market.conditionId,
    ...(!isHip4 && { tokenId: market.tokenIds[side], noTokenId: market.tokenIds[other] }),
    ...(!isHip4 &&
      combo?.state === 'eligible' && {
        comboPositionId: combo.comboPositionIds[side],
        comboSide: side === 0 ? 'YES' : 'NO',
        comboOppositePositionId: combo.comboPositionIds[other],
        comboOppositeSide: side === 0 ? 'NO' : 'YES',
        comboCatalogRevision: combo.revision,
        comboCatalogCheckedAt: combo.checkedAt,
      }),
  };
  // `id`, `label` and `price` are not among the listed fields. The outcome's own id is the key, so
  // the two sides of a market are treated separately.
  return withGaps(outcome, outcome.id, {
    probability: undefined,
    marketId: undefined,
    conditionId: undefined,
  });
}
