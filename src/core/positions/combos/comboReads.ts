import * as v from 'valibot';
import { findVenueMarkets, type VenueMarket } from '@/core/markets/venueMarkets';
import type { ComboPositionsOptions } from '@/core/predictions/accounts/positionsAndCash';
import { getPredictionsClient } from '@/core/predictions/predictionsClient';
import { readEveryRow } from '../readEveryRow';
import { type ComboPositionRecord, ComboPositionsPage } from './comboPositions';
import { ComboActivityPage, type ComboLegRecord } from './comboRecords';
import { withFreshCombos } from './freshCombos';

const PAGE_SIZE = 100;
const MOST_PAGES = 50;

type Filter = Omit<ComboPositionsOptions, 'limit' | 'offset'>;

/** All combos that an address holds, each once, or a failure: with a part of them, every sum would be too low. */
export async function getComboPositions(options: Filter = {}) {
  const listed = await readEveryRow(() => readPages(options), nameCombo);
  const { address } = options;
  const positions = address ? await withFreshCombos(address, listed) : listed;
  return { positions: await withNamedLegs(positions) };
}

const nameCombo = ({ comboPositionId, comboConditionId, side }: ComboPositionRecord) =>
  comboPositionId || (comboConditionId && `${comboConditionId}/${side}`);

async function readPages(options: Filter): Promise<ComboPositionRecord[]> {
  const positions: ComboPositionRecord[] = [];
  for (let pages = 0; pages < MOST_PAGES; pages += 1) {
    const place = { limit: PAGE_SIZE, offset: positions.length };
    const answer = await getPredictionsClient().getComboPositions({ ...options, ...place });
    const page = v.parse(ComboPositionsPage, answer);
    positions.push(...page.positions);
    if (!page.pagination.hasMore || page.positions.length === 0) return positions;
  }
  throw new Error('There are more Combos than can be read');
}

type ComboActivityOptions = Parameters<ReturnType<typeof getPredictionsClient>['getComboActivity']>[0];

export async function getComboActivity(options: ComboActivityOptions) {
  const page = v.parse(ComboActivityPage, await getPredictionsClient().getComboActivity(options));
  return { ...page, activity: await withNamedLegs(page.activity) };
}

const isNamed = ({ outcome, market }: ComboLegRecord) => Boolean(outcome && market?.title);

/** A pick of which only the side is told, "NO", takes its words from the venue's own record of the market. */
async function withNamedLegs<Row extends { legs?: ComboLegRecord[] }>(rows: Row[]): Promise<Row[]> {
  const unnamed = rows.flatMap(({ legs = [] }) => legs).filter((leg) => !isNamed(leg));
  if (unnamed.length === 0) return rows;
  const marketOf = await findVenueMarkets(unnamed.map(({ market }) => market?.conditionId));
  return rows.map((row) => ({
    ...row,
    legs: row.legs?.map((leg) => nameLeg(leg, marketOf(leg.market?.conditionId))),
  }));
}

function nameLeg(leg: ComboLegRecord, found: VenueMarket | undefined): ComboLegRecord {
  if (!found || isNamed(leg)) return leg;
  const index = ['YES', 'NO'].indexOf(leg.side?.toUpperCase() ?? '');
  return {
    ...leg,
    outcome: leg.outcome || found.outcomes[index],
    market: { ...leg.market, title: leg.market?.title || found.question },
  };
}
