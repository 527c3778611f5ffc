import { defineState, type Sandbox } from '../../sandbox.ts';
import { ledgerState } from './ledgerState.ts';

/** By then every node knows of a transaction. */
const LAG_MS = 1000;

interface Past {
  /** The transaction that came next. */
  next: string;
  endedAt: number;
  balances: Map<string, bigint>;
  storage: Map<string, string>;
}

const lag = defineState(() => ({ past: undefined as Past | undefined, isRead: false, behindMs: 0 }));

/** Keeps the chains as they are, for nodes that hear of this transaction a moment later. */
export function keepPast(sandbox: Sandbox, next: string): void {
  const { balances, storage } = ledgerState(sandbox);
  lag(sandbox).past = {
    next,
    endedAt: sandbox.now(),
    balances: new Map(balances),
    storage: new Map(storage),
  };
}

/** What a node answers that has not heard of the last transaction yet. Every node hears of it within a second. */
export function readFromPast<Answer>(sandbox: Sandbox, read: () => Answer, lagMs = LAG_MS): Answer {
  const state = lag(sandbox);
  const { past } = state;
  if (!past || sandbox.now() - past.endedAt > lagMs) return read();
  const ledger = ledgerState(sandbox);
  const present = { ...ledger };
  Object.assign(ledger, { balances: new Map(past.balances), storage: new Map(past.storage) });
  state.isRead = true;
  try {
    return read();
  } finally {
    state.isRead = false;
    Object.assign(ledger, present);
  }
}

/** What a node answers that is always so far behind the others: its latest block is as old. */
export function readFromBehind<Answer>(sandbox: Sandbox, behindMs: number, read: () => Answer): Answer {
  const state = lag(sandbox);
  state.behindMs = behindMs;
  try {
    return readFromPast(sandbox, read, behindMs);
  } finally {
    state.behindMs = 0;
  }
}

/** The time of the chains, as far as whoever reads now has heard of it. */
export const chainNow = (sandbox: Sandbox): number => sandbox.now() - lag(sandbox).behindMs;

/** Whether whoever reads now has not heard of the transaction. */
export function isYetToCome(sandbox: Sandbox, transaction: string): boolean {
  const { past, isRead } = lag(sandbox);
  return isRead && past?.next === transaction;
}
