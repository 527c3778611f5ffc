import type { QuickOutcome } from '../answers/searchRecords';

const isChance = (price: number | undefined): price is number =>
  price !== undefined && price >= 0 && price <= 1;

/** What a share of an outcome costs, in cents; nothing when that is unknown. `live` outranks what the search said. */
export function getOutcomeFigure(
  { price, probability }: Pick<QuickOutcome, 'price' | 'probability'>,
  live?: number,
): string | undefined {
  const current = live ?? price;
  const figure = isChance(current) ? current : probability;
  if (figure === undefined || !Number.isFinite(figure)) return undefined;
  // 0.285 is a little less than that, and must still round up.
  const cents = figure <= 1 ? Number((figure * 100).toFixed(6)) : figure;
  return `${Math.round(cents)}¢`;
}
