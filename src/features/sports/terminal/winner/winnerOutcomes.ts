import { inEnglish, type Translate } from '@/core/markets/translate';
import type { HubGame, SportsMarket } from '../../hubGame';
import type { SportsTokenPrice } from '../../live/sportsPrices';
import { getSportsBetSlipOutcomeDisplayLabel } from '../../markets/betSlipDisplay';
import { getSportsOutcomeFallbackPrice, isOpenPrice, resolveMoneylineMarkets } from '../../markets/moneyline';
import type { SportsSide } from '../../markets/outcomeTokens';
import { namesDraw } from '../../markets/teamWords';
import { getNegRiskMoneylineLabel } from '../sections';

/** The results that a game can have, each as something to buy. */

type Kind = 'home' | 'away' | 'draw' | 'other';

type WinnerColors = Record<Kind, string>;

export interface WinnerOutcome {
  key: string;
  market: SportsMarket;
  index: 0 | 1;
  side: SportsSide;
  kind: Kind;
  label: string;
  /** Short, for narrow legends. */
  code: string;
  color: string;
  price: number | null;
  /** It can be bought at a known price. */
  available: boolean;
  /** How far this side's price moved over the last day. */
  change: number | null;
}

type WinnerPair = Pick<WinnerOutcome, 'market' | 'index'> & { tokenId: string };

/** One market between two teams has both to buy; of several, one for each result, each has its yes. */
export function getWinnerPairs(game: HubGame): WinnerPair[] {
  const { markets, homeMarket, drawMarket, awayMarket, isThreeWay } = resolveMoneylineMarkets(game);
  const known = [homeMarket, drawMarket, awayMarket].filter((market) => market !== undefined);
  const ordered = isThreeWay ? [...new Set([...known, ...markets])] : markets;
  return ordered.flatMap((market) =>
    (isThreeWay || market.negRisk ? ([0] as const) : ([0, 1] as const)).map((index) => ({
      market,
      index,
      tokenId: market.clobTokenIds[index] ?? '',
    })),
  );
}

export function buildWinnerOutcomes(
  game: HubGame,
  livePrices: ReadonlyMap<string, SportsTokenPrice>,
  colors: WinnerColors,
  t: Translate,
): WinnerOutcome[] {
  const [home, away] = [game.homeTeam, game.awayTeam];
  const pairs = getWinnerPairs(game);
  const isTwoWay = pairs.some(({ index }) => index === 1);
  const kindOf = (label: string): Kind => {
    if (label === home.name) return 'home';
    if (label === away.name) return 'away';
    return namesDraw(label) ? 'draw' : 'other';
  };
  return pairs.map(({ market, index, tokenId }) => {
    const side = index === 0 ? 'YES' : 'NO';
    const nameIn = (translate: Translate) => {
      const name = isTwoWay ? [home, away][index]?.name : getNegRiskMoneylineLabel(market, game, translate);
      return getSportsBetSlipOutcomeDisplayLabel(market, side, name);
    };
    const label = nameIn(t);
    const kind = kindOf(nameIn(inEnglish));
    const codes = {
      home: home.abbreviation?.trim().toUpperCase(),
      away: away.abbreviation?.trim().toUpperCase(),
      draw: t('sports.common.draw', 'Draw'),
      other: label,
    };
    const live = livePrices.get(tokenId);
    const price = live === undefined ? getSportsOutcomeFallbackPrice(market, index) : live;
    const move = Number.isFinite(market.oneDayPriceChange) ? Number(market.oneDayPriceChange) : null;
    return {
      key: `${market.id}:${index}`,
      market,
      index,
      side,
      kind,
      label,
      code: codes[kind] || label,
      color: colors[kind],
      price,
      available: tokenId !== '' && isOpenPrice(price),
      change: move !== null && side === 'NO' ? -move : move,
    };
  });
}

/** "▲ 3¢ today". */
export function formatWinnerPriceChange(
  change: number | null,
  t: Translate,
): { label: string; tone: 'up' | 'down' | 'flat' } {
  // 0.035 × 100 is a little more than 3.5, and only a true half is rounded up.
  const cents = Math.round(Number(((change ?? 0) * 100).toFixed(6)));
  if (cents === 0) return { label: t('sports.gameDay.priceFlat', '— flat'), tone: 'flat' };
  const amount = `${Math.abs(cents)}¢`;
  return cents > 0
    ? { label: t('sports.gameDay.priceUpToday', '▲ {{amount}} today', { amount }), tone: 'up' }
    : { label: t('sports.gameDay.priceDownToday', '▼ {{amount}} today', { amount }), tone: 'down' };
}
