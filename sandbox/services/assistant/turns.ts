/*
 * Turns a question into a list of timed steps, which are run once their time has come. A question
 * is accepted or refused at once, but its answer is made only inside a planned step, which then
 * plans the pieces of that answer. The turn kept on the conversation holds this together: while it
 * is set no other question is taken, and once it is cleared the steps that are left are never run.
 * An answer goes on only as long as speak is called again and again.
 */
import { randomUUID } from 'node:crypto';
import { Refusal } from '../../api.ts';
import type { Sandbox } from '../../sandbox.ts';
import { answerTo } from './answers/answer.ts';
import type { Reply } from './answers/reply.ts';
import {
  allConversations,
  type Conversation,
  numbered,
  type Saying,
  say,
  type Turn,
  tellListeners,
} from './conversations.ts';
import { limitsFor, type TurnRequest } from './frames.ts';
import { type AssistantMishap, assistantSteering, takeMishaps } from './steering.ts';

/** Why a question is not even taken. */
function hindranceOf(
  { owner, turn }: Conversation,
  { text, context, history }: TurnRequest,
): string | undefined {
  if (turn) return 'The last answer has not ended yet.';
  const limits = limitsFor(owner);
  const isTooLong =
    text.length > limits.maxPromptCharacters ||
    context.length > limits.maxContextItems ||
    history.length > limits.maxHistoryMessages;
  return isTooLong ? 'This question is too long.' : undefined;
}

export function beginTurn(
  sandbox: Sandbox,
  conversation: Conversation,
  request: TurnRequest,
  origin: string,
): void {
  const { clientTurnId } = request;
  // A name that was used before is passed over in silence. It is noted before the question is
  // checked, so a refused question needs a new name to be asked again.
  if (conversation.turnNames.has(clientTurnId)) return;
  conversation.turnNames.add(clientTurnId);
  const turnId = randomUUID();
  const hindrance = hindranceOf(conversation, request);
  if (hindrance) {
    say(sandbox, conversation, { type: 'turn.failed', turnId, code: 'TURN_REFUSED', message: hindrance });
    return;
  }

  const turn: Turn = { id: turnId, steps: [] };
  conversation.turn = turn;
  // Read once for each turn, so a change of the pause counts from the next question on.
  const { pauseMs } = assistantSteering(sandbox);
  let at = sandbox.now();
  /** After a wait of so many pauses. */
  const plan = (pauses: number, run: () => void) => {
    // Each wait counts from the step before it. With a pause of 50, tool.started is due after 100
    // ms and the answer is made after 500.
    at += pauses * pauseMs;
    turn.steps.push({ at, run });
  };
  const planSaying = (pauses: number, saying: Saying) =>
    plan(pauses, () => say(sandbox, conversation, { ...saying, turnId }));

  say(sandbox, conversation, { type: 'turn.accepted', clientTurnId, turnId });
  planSaying(2, { type: 'tool.started' });
  // Looked up when the person sees it happen, so that the figures are as fresh as they can be.
  plan(8, () => {
    // The waiting mishaps are used up here, even when the answer turns out to be a refusal.
    const mishaps = takeMishaps(sandbox);
    const checkpoint = request.checkpoint ?? conversation.checkpoint;
    const reply = tryToAnswer(() =>
      answerTo(sandbox, { person: conversation.owner, origin, ...request, checkpoint, mishaps }),
    );
    // The steps that follow count from when this one really ran. After a late call of speak they
    // could otherwise be overdue together and be said in one go.
    at = sandbox.now();
    planSaying(0, { type: 'tool.completed' });
    if (reply instanceof Refusal) {
      const { code } = reply.body.error as { code: string };
      planSaying(1, { type: 'turn.failed', code, message: reply.message });
    } else planReply(reply, mishaps);
    // Planned after everything else, failures included, so that no new question is taken before
    // the last event has been said.
    plan(0, () => {
      conversation.turn = undefined;
    });
  });

  function planReply(
    { text, cards, sources, isPrivate, about }: Reply,
    mishaps: ReadonlySet<AssistantMishap>,
  ) {
    const pieces = piecesOf(text);
    for (const [index, piece] of pieces.entries()) {
      planSaying(pauseBefore(pieces[index - 1]), { type: 'response.delta', delta: piece });
      // Of five pieces, the third (index 2) is followed by the mishaps. A text without words has
      // no pieces, and then nothing disturbs it.
      if (index === Math.floor(pieces.length / 2))
        plan(0, () => disturb(sandbox, conversation, turnId, mishaps));
    }
    if (mishaps.has('failed-turn')) {
      const message = 'Ask Nuvra lost its train of thought. Please try again.';
      planSaying(1, { type: 'turn.failed', code: 'ANSWER_FAILED', message });
      return;
    }
    for (const artifact of cards) planSaying(2, { type: 'artifact.upserted', artifact });
    for (const citation of sources) planSaying(0, { type: 'citation.added', citation });
    // A step of its own, so that a turn which fails or is cancelled earlier leaves the older
    // checkpoint in place.
    plan(0, () => {
      conversation.checkpoint = { about };
    });
    planSaying(0, { type: 'context.checkpoint', checkpoint: { about } });
    planSaying(1, { type: 'turn.completed', privateContextUsed: isPrivate });
  }
}

function tryToAnswer(answer: () => Reply): Reply | Refusal {
  try {
    return answer();
  } catch (failure) {
    // Only a Refusal becomes part of the conversation. Any other failure passes through the step
    // and out of speak.
    if (failure instanceof Refusal) return failure;
    throw failure;
  }
}

/** Two words at a time. */
const piecesOf = (text: string): string[] => text.match(/\s*\S+(?:[^\S\n]+\S+)?/g) ?? [];

/** A breath after a sentence, and a longer one after a paragraph. */
function pauseBefore(last = ''): number {
  // A piece carries its whitespace in front, so its last character belongs to a word and shows the
  // punctuation.
  if (/[.?!:]$/.test(last)) return 4;
  return /,$/.test(last) ? 2 : 1;
}

/** What goes wrong in the middle of an answer. */
function disturb(
  sandbox: Sandbox,
  conversation: Conversation,
  turnId: string,
  mishaps: ReadonlySet<AssistantMishap>,
): void {
  const sofar = conversation.said.filter((event) => event.turnId === turnId);
  // These go out with their old numbers and ids, and are not added to what was said.
  if (mishaps.has('repeated-events')) for (const event of sofar) tellListeners(conversation, event);
  if (mishaps.has('malformed-events')) {
    const delta = 'This must not be seen.';
    // Each call uses up a sequence number that never gets into what was said, so five numbers are
    // missing there afterwards. The half JSON below takes none.
    const event = () => numbered(sandbox, conversation, { type: 'response.delta', turnId, delta });
    tellListeners(conversation, '{"type":"response.delta","delta":');
    tellListeners(conversation, { ...event(), delta: 7 });
    tellListeners(conversation, { ...event(), conversationId: 'another' });
    tellListeners(conversation, { ...event(), protocolVersion: 2 });
    tellListeners(conversation, { ...event(), type: 'response.replaced' });
    tellListeners(conversation, { ...event(), type: 'artifact.upserted', artifact: { kind: 'market' } });
  }
  if (mishaps.has('cut')) {
    // This comes last, so that the other mishaps are still heard. The turn itself goes on, and its
    // events are kept for whoever comes back.
    for (const listener of conversation.listeners) listener.cut();
    conversation.listeners.clear();
  }
}

/** Ends the answer under way. Without an id it is whichever runs. */
export function cancelTurn(sandbox: Sandbox, conversation: Conversation, turnId?: string): void {
  const { turn } = conversation;
  // A late cancel that names an earlier turn must not end the one that runs now.
  if (!turn || (turnId !== undefined && turnId !== turn.id)) return;
  conversation.turn = undefined;
  say(sandbox, conversation, { type: 'turn.cancelled', turnId: turn.id });
}

/** Says whatever is due by now. */
export function speak(sandbox: Sandbox): void {
  for (const conversation of allConversations(sandbox)) {
    const { turn } = conversation;
    // A step may add others, and may end the turn.
    while (turn && conversation.turn === turn && turn.steps[0] && turn.steps[0].at <= sandbox.now()) {
      // Taken off the list before it runs, so a step that throws is not run a second time.
      turn.steps.shift()?.run();
    }
  }
}
