import * as v from 'valibot';
import type { ComboPositionsOptions } from '@/core/predictions/accounts/positionsAndCash';
import { getPredictionsClient } from '@/core/predictions/predictionsClient';
import { ComboPositionsPage } from '@/features/positions/snapshot/comboPositions';
import { ComboActivityPage } from './comboRecords';

export async function getComboPositions(options: ComboPositionsOptions = {}) {
  return v.parse(ComboPositionsPage, await getPredictionsClient().getComboPositions(options));
}

type ComboActivityOptions = Parameters<ReturnType<typeof getPredictionsClient>['getComboActivity']>[0];

export async function getComboActivity(options: ComboActivityOptions) {
  return v.parse(ComboActivityPage, await getPredictionsClient().getComboActivity(options));
}
