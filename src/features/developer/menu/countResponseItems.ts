import { isRecord } from '@/core/records';

const LISTS = [
  'notifications',
  'rebates',
  'earnings',
  'markets',
  'transactions',
  'data',
  'items',
  'keys',
  'apiKeys',
];

/** How many items an answer holds, whichever shape it came in; nothing for one without a list. */
export function countResponseItems(response: unknown): number | undefined {
  if (Array.isArray(response)) return response.length;
  if (!isRecord(response)) return undefined;
  const list = LISTS.map((name) => response[name]).find(Array.isArray);
  if (list) return list.length;
  const { percentages } = response;
  return isRecord(percentages) ? Object.keys(percentages).length : undefined;
}
