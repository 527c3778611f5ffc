import { randomUUID } from 'node:crypto';
import type {
  AssistantActionDraftArtifact,
  AssistantDraftPayload,
} from '../../../../src/core/predictions/assistant/assistantRecords.ts';
import { MINUTE } from '../../../world/markets/catalogue/worldModel.ts';
import { observed, type Place } from './marketCards.ts';

type Action =
  | 'review_prediction_trade'
  | 'review_combo'
  | 'review_prediction_funding'
  | 'open_position'
  | 'open_order'
  | 'review_claim'
  /** Shows the market's own page. */
  | 'open_market';

/** A next step that the person has yet to review. Nothing happens by itself. */
export function draft(
  place: Place,
  action: Action,
  title: string,
  payload: AssistantDraftPayload = {},
  /** When the market closes, if that is soon. */
  endsAt = Number.POSITIVE_INFINITY,
): AssistantActionDraftArtifact {
  const expiresAt = Math.min(place.sandbox.now() + 5 * MINUTE, endsAt);
  return {
    ...observed(place),
    // The app remembers which drafts it has opened.
    id: `draft:${randomUUID()}`,
    kind: 'action_draft',
    action,
    title,
    expiresAt: new Date(expiresAt).toISOString(),
    payload: { platform: 'polymarket', ...payload },
  };
}
