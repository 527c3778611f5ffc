import type { PredictionPosition } from '@/core/positions/predictionPosition';
import type { AssistantContextItem } from '@/core/predictions/assistant/assistantProtocol';
import { onSignedOut } from '@/core/signOut';
import { randomUUID } from '@/platform/crypto';

/**
 * How other screens hand the assistant what it is asked about. What is public travels in the route. What a person holds
 * never does: it waits here, for that person alone, and the route carries a token that works once.
 */

interface PrivateContext {
  context: AssistantContextItem;
  accountId: string;
  createdAt: number;
}

const LIFETIME_MS = 300_000;
const MAX_WAITING = 8;
export const ID_LENGTH = 256;
const LABEL_LENGTH = 240;

/** The oldest first. */
const waiting = new Map<string, PrivateContext>();
onSignedOut('assistant private contexts', () => waiting.clear());

type MaybeText = string | null | undefined;

/** What may go along with a question: any link can name something, and put words of its own there. */
export function fitting(value: MaybeText, maxLength: number): string | undefined {
  const text = value?.trim();
  return text && text.length <= maxLength ? text : undefined;
}

const readAccountId = (accountId: string | number | null | undefined) =>
  fitting(accountId == null ? undefined : String(accountId), ID_LENGTH);

/** Another one for each request, so that asking about the same thing again counts. */
const nonce = () => String(Date.now());

/** What the assistant's route takes. */
export type AskParams = Record<string, string>;

export function buildSportsGameAskParams(game: {
  gameId: MaybeText;
  slug?: MaybeText;
  label: MaybeText;
}): AskParams | null {
  const gameId = fitting(game.gameId, ID_LENGTH);
  const slug = fitting(game.slug, ID_LENGTH);
  const label = fitting(game.label, LABEL_LENGTH);
  if (!gameId || !label) return null;
  return { contextKind: 'sports_game', contextNonce: nonce(), gameId, label, ...(slug && { slug }) };
}

export function buildUpDownRoundAskParams(
  round: Record<'slug' | 'asset' | 'timeframe' | 'label', MaybeText>,
): AskParams | null {
  const slug = fitting(round.slug, ID_LENGTH);
  const asset = fitting(round.asset, 32);
  const timeframe = fitting(round.timeframe, 32);
  const label = fitting(round.label, LABEL_LENGTH);
  if (!slug || !asset || !timeframe || !label) return null;
  return { contextKind: 'up_down_round', contextNonce: nonce(), slug, asset, timeframe, label };
}

type AskedPosition = Pick<
  PredictionPosition,
  | 'question'
  | 'outcomeLabel'
  | 'platform'
  | 'isCombo'
  | 'comboPositionId'
  | 'conditionId'
  | 'tokenId'
  | 'outcomeIndex'
>;

function buildPredictionPositionContext(position: AskedPosition): AssistantContextItem | null {
  const { platform, isCombo, outcomeIndex } = position;
  const label = fitting(`${position.question} · ${position.outcomeLabel}`, LABEL_LENGTH);
  const conditionId = fitting(position.conditionId, ID_LENGTH);
  if (!label || platform !== 'polymarket' || !conditionId || !/^0x[0-9a-f]{64}$/i.test(conditionId)) {
    return null;
  }
  if (isCombo) {
    const comboPositionId = fitting(position.comboPositionId, ID_LENGTH);
    if (!comboPositionId) return null;
    const ids = { comboPositionId, comboConditionId: conditionId };
    return { kind: 'combo_position', platform, ...ids, label, private: true };
  }
  const tokenId = fitting(position.tokenId, ID_LENGTH);
  if (!tokenId || !/^\d+$/.test(tokenId) || (outcomeIndex !== 0 && outcomeIndex !== 1)) return null;
  const positionId = `polymarket:${conditionId}:${outcomeIndex}`;
  const ids = { positionId, conditionId, outcomeTokenId: tokenId };
  return { kind: 'position', platform, ...ids, label, private: true };
}

export const canAttachPredictionPositionToAsk = (
  position: AskedPosition,
  accountId: string | number | null | undefined,
): boolean => accountId != null && buildPredictionPositionContext(position) !== null;

/** Keeps the position ready for the assistant, and gives what to open it with. */
export function createPredictionPositionAskEntry(
  position: AskedPosition,
  forAccount: string | number | null | undefined,
): { contextToken: string } | null {
  const accountId = readAccountId(forAccount);
  const context = buildPredictionPositionContext(position);
  if (!accountId || !context) return null;
  const createdAt = Date.now();
  for (const [token, entry] of waiting) {
    if (isOver(entry, createdAt) || waiting.size >= MAX_WAITING) waiting.delete(token);
  }
  const contextToken = randomUUID();
  waiting.set(contextToken, { context, accountId, createdAt });
  return { contextToken };
}

const isOver = ({ createdAt }: PrivateContext, now: number) => now - createdAt > LIFETIME_MS;

/** Gives the context once, and only to the account that it was made for. */
export function consumeAskNuvraPrivateContext(
  contextToken: MaybeText,
  forAccount: string | number | null | undefined,
): AssistantContextItem | null {
  const entry = contextToken ? waiting.get(contextToken) : undefined;
  clearAskNuvraPrivateContext(contextToken);
  const isForThem = entry !== undefined && entry.accountId === readAccountId(forAccount);
  return isForThem && !isOver(entry, Date.now()) ? entry.context : null;
}

export function clearAskNuvraPrivateContext(contextToken: MaybeText): void {
  if (contextToken) waiting.delete(contextToken);
}
