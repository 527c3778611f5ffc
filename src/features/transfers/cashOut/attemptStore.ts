import * as v from 'valibot';
import type { CashOutStatus } from '@/core/predictions/cashOuts/cashOutRecords';
import { isRecord, type UnknownRecord } from '@/core/records';
import { FilledText, maybe, validValues } from '@/core/schemas';
import { serverNow } from '@/core/serverClock';
import { createDeviceStore } from '@/core/stores/createStore';
import { closeBudget } from '@/core/wallet/signing/budget';

/** The one cash-out that the app remembers for a person. */
export interface CashOutAttempt {
  /** Made up by the app before the backend hears of it. */
  cashOutId: string;
  ownerAccount: string;
  /** Milliseconds since the epoch. */
  createdAt: number;
  /** From an earlier version of the app, under an id that the backend cannot be asked for. */
  legacy?: true;
  /** The person has seen how it ended. */
  notified?: true;
  /** The person has given it up on this device. */
  dismissed?: true;
  /** The backend has told of it in an earlier run of the app. */
  isKnown?: true;
  /** The newest that the backend has said. Not saved: every start asks again. */
  record?: CashOutStatus;
}

/** By the owner's user id. */
type Attempts = Readonly<Record<string, CashOutAttempt>>;

interface CashOutAttemptStore {
  attempts: Attempts;
  /** Takes the place of whatever was there. */
  start(owner: string, attempt: CashOutAttempt): void;
  observe(owner: string, record: CashOutStatus): void;
  /** These three do nothing when the owner has another cash-out by now. */
  markNotified(owner: string, cashOutId: string): void;
  dismiss(owner: string, cashOutId: string): void;
  clear(owner: string, cashOutId: string): void;
}

/** Whether it must be followed, and keeps its place. */
export function cashOutIsOpen(attempt: CashOutAttempt | null | undefined): boolean {
  if (!attempt || attempt.dismissed || attempt.record?.clientDismissed) return false;
  return attempt.legacy === true || attempt.record === undefined || attempt.record.active;
}

const Flag = maybe(v.literal(true));
const SavedAttempts = v.object({
  attempts: validValues(
    v.object({
      cashOutId: FilledText,
      ownerAccount: FilledText,
      createdAt: v.number(),
      legacy: Flag,
      notified: Flag,
      dismissed: Flag,
      isKnown: Flag,
    }),
  ),
});

const VERSION = 2;

export const useCashOutAttemptStore = createDeviceStore<CashOutAttemptStore>(
  (set) => {
    const change = (next: (attempts: Attempts) => Attempts) =>
      set(({ attempts }) => ({ attempts: next(attempts) }));
    const mark = (owner: string, cashOutId: string, flag: Partial<CashOutAttempt>) =>
      change((attempts) => {
        const attempt = attempts[owner];
        return attempt?.cashOutId === cashOutId
          ? { ...attempts, [owner]: { ...attempt, ...flag } }
          : attempts;
      });
    return {
      attempts: {},
      start: (owner, attempt) => change((attempts) => ({ ...attempts, [owner]: attempt })),
      observe: (owner, record) => change((attempts) => withRecord(attempts, owner, record)),
      markNotified: (owner, cashOutId) => mark(owner, cashOutId, { notified: true }),
      dismiss: (owner, cashOutId) => mark(owner, cashOutId, { dismissed: true }),
      clear(owner, cashOutId) {
        closeBudget(cashOutId);
        change((attempts) =>
          attempts[owner]?.cashOutId === cashOutId ? without(attempts, owner) : attempts,
        );
      },
    };
  },
  {
    name: 'nuvra-cash-out-attempts-v1',
    version: VERSION,
    pick: ({ attempts }) => ({
      attempts: Object.fromEntries(
        Object.entries(attempts).map(([owner, { record, ...lasting }]) => [
          owner,
          record ? { ...lasting, isKnown: true } : lasting,
        ]),
      ),
    }),
    schema: SavedAttempts,
    migrate: (saved, version) => (version < VERSION ? migrateCashOutAttempts(saved) : saved),
  },
);

/** An open cash-out is never displaced by another, and only a higher revision is news. */
function withRecord(attempts: Attempts, owner: string, record: CashOutStatus): Attempts {
  const { cashOutId, revision, createdAt } = record;
  const current = attempts[owner];
  const same = current?.cashOutId === cashOutId ? current : undefined;
  if (!same && cashOutIsOpen(current)) return attempts;
  if (record.clientDismissed && !record.active) return same ? without(attempts, owner) : attempts;
  if (same && revision <= (same.record?.revision ?? 0)) return attempts;
  const { legacy: _legacy, ...known } = same ?? { createdAt: Date.parse(createdAt) || serverNow() };
  return { ...attempts, [owner]: { ...known, cashOutId, ownerAccount: owner, record } };
}

function without(attempts: Attempts, owner: string): Attempts {
  const { [owner]: _removed, ...others } = attempts;
  return others;
}

/** Version 1 kept withdrawals. Those that had not ended go on as cash-outs. */
export function migrateCashOutAttempts(saved: unknown): UnknownRecord {
  const state = isRecord(saved) ? saved : {};
  const withdrawals = Object.entries(isRecord(state.attempts) ? state.attempts : {});
  const attempts = withdrawals.flatMap(([owner, withdrawal]): [string, CashOutAttempt][] => {
    const { withdrawalIntentId, phase } = isRecord(withdrawal) ? withdrawal : {};
    if (!withdrawalIntentId || phase === 'completed' || phase === 'failed') return [];
    const cashOutId = String(withdrawalIntentId);
    return [[owner, { cashOutId, ownerAccount: owner, createdAt: serverNow(), legacy: true }]];
  });
  return { ...state, attempts: Object.fromEntries(attempts) };
}
