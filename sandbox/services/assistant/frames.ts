/*
 * Checks the frames that arrive over the assistant's socket and says how much one question may
 * hold. The schemas settle only the shape of a frame. The limits are compared when a turn begins,
 * so an overlong question is still a valid frame and is answered with a failed turn.
 */
import * as v from 'valibot';
import { isSaidOtherwise } from '../../world/forms.ts';
import type { Person } from '../../world/people/people.ts';

/** What the app sends over the assistant's socket. */

const LIMITS = { maxPromptCharacters: 4000, maxContextItems: 8, maxHistoryMessages: 20 };
const NARROW_LIMITS = { maxPromptCharacters: 1000, maxContextItems: 3, maxHistoryMessages: 4 };

/** How much somebody may ask at once. */
export const limitsFor = ({ email }: Person) => (isSaidOtherwise(email, 'limits') ? NARROW_LIMITS : LIMITS);

const Name = v.pipe(v.string(), v.nonEmpty(), v.maxLength(128));
const common = { protocolVersion: v.literal(1), conversationId: Name };

export const SessionRequest = v.object(common);

/**
 * The text is trimmed before it is checked for emptiness, so blanks alone make no question, and
 * the limit on characters later counts the trimmed text.
 */
const TurnFrame = v.object({
  ...common,
  type: v.literal('turn.create'),
  clientTurnId: Name,
  text: v.pipe(v.string(), v.trim(), v.nonEmpty()),
  context: v.array(v.looseObject({ kind: v.string() })),
  history: v.array(
    v.object({ role: v.picklist(['user', 'assistant']), text: v.string(), private: v.boolean() }),
  ),
  checkpoint: v.optional(v.unknown()),
});
export type TurnRequest = v.InferOutput<typeof TurnFrame>;
/** An attached thing, by whatever the app knows of it. */
export type ContextItem = TurnRequest['context'][number];

const Frame = v.variant('type', [
  TurnFrame,
  v.object({ ...common, type: v.literal('turn.cancel'), turnId: v.optional(Name) }),
  v.object({ ...common, type: v.literal('context.sync'), checkpoint: v.unknown() }),
  v.object({
    ...common,
    type: v.literal('stream.resume'),
    afterSequence: v.pipe(v.number(), v.safeInteger(), v.minValue(0)),
  }),
  v.object({ ...common, type: v.literal('ping'), sentAt: v.pipe(v.string(), v.isoTimestamp()) }),
]);
export type ClientFrame = v.InferOutput<typeof Frame>;

/**
 * Broken JSON and a frame of the wrong shape both end in undefined, so a caller has to check for
 * it and can't tell the two apart.
 */
export function readFrame(text: string): ClientFrame | undefined {
  try {
    return v.parse(Frame, JSON.parse(text));
  } catch {
    return undefined;
  }
}
