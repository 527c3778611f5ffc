import * as v from 'valibot';
import type { ComboPositionsOptions } from '@/core/predictions/accounts/positionsAndCash';
import type { ComboMarketsFilter } from '@/core/predictions/discovery/DiscoveryClient';
import { discoveryClient, getPredictionsClient } from '@/core/predictions/predictionsClient';
import { ComboPositionsPage } from '@/features/positions/snapshot/comboPositions';
import { ComboActivityPage } from './comboRecords';

/** The markets that can be combined, as the backend lists them. */
export const listComboMarkets = <Answer = unknown>(filter?: ComboMarketsFilter): Promise<Answer> =>
  discoveryClient.listComboMarkets(filter);

export async function getComboPositions(options: ComboPositionsOptions = {}) {
  return v.parse(ComboPositionsPage, await getPredictionsClient().getComboPositions(options));
}

export type ComboActivityOptions = Parameters<ReturnType<typeof getPredictionsClient>['getComboActivity']>[0];

export async function getComboActivity(options: ComboActivityOptions) {
  return v.parse(ComboActivityPage, await getPredictionsClient().getComboActivity(options));
}
