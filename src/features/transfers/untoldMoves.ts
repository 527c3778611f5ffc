import * as v from 'valibot';
import { serverNow } from '@/core/serverClock';
import { noteOwner, type WorkOwner } from '@/core/session/owner';
import { createPendingMoneyStore } from '@/core/stores/pendingMoney';
import { getCurrentPendingChainOperationScope } from '@/core/wallet/operations/pendingOperations';

/** By then whoever moves the money has done what they were sent. */
const SETTLED_MS = 3 * 60_000;

interface MoveKind<Move> {
  name: string;
  /** Of its records, under `@nuvra/`. */
  key: string;
  schema: v.GenericSchema<unknown, Move>;
  /** Undefined: it can't be told any more. */
  hasMoved(move: Move): Promise<boolean | undefined>;
  tell(hasMoved: boolean): void;
}

/**
 * Keeps a record of moves for which no bridge answers, until the person has heard how they ended. It outlives the
 * screen, and the app.
 */
export function keepUntoldMoves<Move>({ name, key, schema, hasMoved, tell }: MoveKind<Move>) {
  const stored = createPendingMoneyStore({
    name,
    key: (scope: string) => `@nuvra/${key}:${encodeURIComponent(scope)}`,
    schema: v.object({ move: schema, startedAt: v.number() }),
  });
  /** Whose moves are under way. Nobody waits for those of somebody who has left. */
  const movers = new Set<WorkOwner>();
  const isMoving = () => [...movers].some((mover) => mover.isCurrent());
  /** For whoever has told of its end. */
  const forget = (): Promise<void> =>
    stored.remove(getCurrentPendingChainOperationScope()).catch(() => undefined);
  return {
    forget,
    /** The record is there before anything moves. It stays until `forget`, or until a toast has told of the end. */
    async whileMoving<Result>(move: Move, work: () => Promise<Result>): Promise<Result> {
      const mover = noteOwner();
      movers.add(mover);
      try {
        await stored.write(getCurrentPendingChainOperationScope(), { move, startedAt: serverNow() });
        return await work();
      } finally {
        movers.delete(mover);
      }
    },
    /** Tells how a move has ended whose screen is gone. */
    async tellOfEnd(): Promise<void> {
      if (isMoving()) return;
      const owner = noteOwner();
      const record = await owner.settle(stored.read(getCurrentPendingChainOperationScope()));
      if (!record) return;
      const isMoved = await owner.settle(hasMoved(record.move));
      if (isMoving() || (!isMoved && serverNow() - record.startedAt < SETTLED_MS)) return;
      await owner.settle(forget());
      if (isMoved !== undefined) tell(isMoved);
    },
  };
}
