import * as v from 'valibot';
import { parseJson } from '@/core/records';
import { validItems } from '@/core/schemas';
import { personHome } from '@/core/stores/homes';
import { type AssetQuantitySnapshot, assetQuantitySnapshot } from './depositArrivals';

// What the portfolio remembers of a person's earlier visits. It goes with them at sign-out.

const SEEN = 'portfolio.lastSeenAssets.v1';
const DISMISSED = 'portfolio.dismissedArrivals.v1';
const MOST_DISMISSED = 50;

/** Undefined before the first visit, or when the record is damaged. */
export const readSeenAssets = (personId: string): AssetQuantitySnapshot | undefined =>
  read(SEEN, personId, assetQuantitySnapshot);

export const saveSeenAssets = (personId: string, seen: AssetQuantitySnapshot): void =>
  save(SEEN, personId, seen);

/** The dismiss keys of arrivals, oldest first. */
export const readDismissedArrivals = (personId: string): string[] =>
  read(DISMISSED, personId, validItems(v.string())) ?? [];

export const saveDismissedArrivals = (personId: string, keys: readonly string[]): void =>
  save(DISMISSED, personId, keys.slice(-MOST_DISMISSED));

function read<Value>(name: string, personId: string, schema: v.GenericSchema<unknown, Value>) {
  const stored = v.safeParse(schema, parseJson(personHome.fast.getItem(`${name}:${personId}`) ?? ''));
  return stored.success ? stored.output : undefined;
}

function save(name: string, personId: string, value: unknown): void {
  try {
    personHome.fast.setItem(`${name}:${personId}`, JSON.stringify(value));
  } catch {
    // A full device: the record before stays.
  }
}
