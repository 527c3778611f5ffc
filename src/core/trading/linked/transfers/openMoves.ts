import * as v from 'valibot';
import { BaseUnits, FilledText, maybe, validItems } from '@/core/schemas';
import { useSession } from '@/core/session/hooks';
import { noteOwner } from '@/core/session/owner';
import { createFastPendingMoneyStore } from '@/core/stores/pendingMoney';
import { translate } from '@/core/translate';

/**
 * The moves of cash between a person's accounts that may have left. Each is written down before it leaves, and stays
 * until its end has been told, whatever happens to its sheet or the app meanwhile.
 */

const OpenMove = v.object({
  /** The ids of the accounts. */
  sourceId: FilledText,
  destinationId: FilledText,
  amountRaw: BaseUnits,
  /** The submit as it left. Sent once more it is known as the same one, so it also asks what became of it. */
  preparationId: FilledText,
  signature: FilledText,
  key: FilledText,
  expiresAt: v.string(),
  /** The backend's latest answer, once there was one. */
  transferId: maybe(FilledText),
  status: maybe(FilledText),
});
export type OpenMove = v.InferOutput<typeof OpenMove>;

/** What makes two moves the same. */
export type MoveTerms = Pick<OpenMove, 'sourceId' | 'destinationId' | 'amountRaw'>;

const saved = createFastPendingMoneyStore<OpenMove[]>({
  name: 'moves between accounts',
  key: (personId) => `nuvra:open-moves:v1:${personId}`,
  schema: validItems(OpenMove),
  // Nothing would ever repair a damaged list, and nothing could be moved again.
  whenDamaged: [],
});

const currentPerson = () => noteOwner().subject ?? '';

/** Those of the signed-in person. */
export const readOpenMoves = (): readonly OpenMove[] => saved.read(currentPerson()) ?? [];

export const useOpenMoves = (): readonly OpenMove[] => saved.useStored(useSession().subject ?? '') ?? [];

export const findSameMove = (moves: readonly OpenMove[], terms: MoveTerms): OpenMove | undefined =>
  moves.find(
    ({ sourceId, destinationId, amountRaw }) =>
      sourceId === terms.sourceId && destinationId === terms.destinationId && amountRaw === terms.amountRaw,
  );

const without = (key: string) => readOpenMoves().filter((move) => move.key !== key);

function save(moves: OpenMove[]): void {
  if (moves.length > 0) saved.write(currentPerson(), moves);
  else saved.remove(currentPerson());
}

export const describeSameMove = (): string =>
  translate(
    'relay.status.doNotResend',
    'This takes longer than usual. Don’t send this amount again: it may still arrive.',
  );

/** Throws when the same is open already, or the device can't keep it. Then it must not leave. */
export function keepMove(move: OpenMove): void {
  const others = without(move.key);
  if (findSameMove(others, move)) throw new Error(describeSameMove());
  try {
    save([...others, move]);
  } catch (cause) {
    const message = translate(
      'relay.notSaved',
      'Your device could not save this transfer, so nothing was sent.',
    );
    throw new Error(message, { cause });
  }
}

/** Notes the latest answer. */
export const noteMove = (move: OpenMove): void => save([...without(move.key), move]);

/** For one that has ended, or has moved nothing. */
export const dropMove = (key: string): void => save(without(key));
