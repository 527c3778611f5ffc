import type { PolymarketPositionRecord } from './positionRecords';

/** The account that holds a position, and what can be done with it from here. */
export interface PredictionPositionAccountScope {
  /** "mpc" for the managed account. */
  accountId: string;
  kind: 'managed' | 'linked';
  label: string;
  accountAddress: string;
  funderAddress: string;
  canSell: boolean;
  canRedeem: boolean;
}

/** What the cache holds: a record that knows its account. `positionKey` is unique across accounts. */
export interface ScopedPositionRecord extends PolymarketPositionRecord {
  __predictionAccount: PredictionPositionAccountScope & { positionKey: string };
}

export function createManagedPredictionPositionAccountScope(address: string): PredictionPositionAccountScope {
  return {
    accountId: 'mpc',
    kind: 'managed',
    label: 'Nuvra account',
    accountAddress: address,
    funderAddress: address,
    canSell: true,
    canRedeem: true,
  };
}

interface LinkedAccount {
  accountId: string;
  label: string;
  accountAddress: string;
  funderAddress: string;
  canSign: boolean;
  signerAddress?: string | null;
}

export function createLinkedPredictionPositionAccountScope(
  account: LinkedAccount,
  label = account.label,
): PredictionPositionAccountScope {
  return {
    accountId: account.accountId,
    kind: 'linked',
    label,
    accountAddress: account.accountAddress,
    funderAddress: account.funderAddress,
    canSell: account.canSign && Boolean(account.signerAddress),
    canRedeem: false,
  };
}

/** What tells a record from the others of its list. */
export function identifyPositionRecord(record: PolymarketPositionRecord, index: number): string {
  return record.tokenId ?? record.conditionId ?? record.slug ?? record.eventSlug ?? `position-${index}`;
}

export function scopePredictionPositions(
  records: readonly PolymarketPositionRecord[],
  scope: PredictionPositionAccountScope,
): ScopedPositionRecord[] {
  return records.map((record, index) => ({
    ...record,
    __predictionAccount: {
      ...scope,
      positionKey: `${scope.accountId}:${identifyPositionRecord(record, index)}`,
    },
  }));
}
