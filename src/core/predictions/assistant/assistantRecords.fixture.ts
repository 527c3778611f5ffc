/*
 * Builds records that the strict readers accept, so that a test names just the fields it is about.
 * The changes are spread last and one level deep: a given list or payload replaces the default
 * whole, and a field given as undefined is emptied rather than left at its default. Times are
 * taken from the clock at the call, which keeps a card fresh however late the test runs.
 */
import type {
  AssistantActionDraftArtifact,
  AssistantComboLeg,
  AssistantEventArtifact,
  AssistantMarketArtifact,
} from './assistantRecords';

/** A card of an open market whose answer has just been read. */
export function marketArtifact(changes: Partial<AssistantMarketArtifact> = {}): AssistantMarketArtifact {
  return {
    id: 'market-1',
    kind: 'market',
    observedAt: new Date().toISOString(),
    platform: 'polymarket',
    unifiedMarketId: 'polymarket:1',
    title: 'Will it rain tomorrow?',
    status: 'open',
    slug: 'rain-tomorrow',
    conditionId: '0xc1',
    acceptingOrders: true,
    outcomes: [
      { label: 'Yes', price: 0.6, outcomeIndex: 0, outcomeTokenId: '11' },
      { label: 'No', price: 0.4, outcomeIndex: 1, outcomeTokenId: '12' },
    ],
    ...changes,
  };
}

export function eventArtifact(changes: Partial<AssistantEventArtifact> = {}): AssistantEventArtifact {
  return {
    id: 'event-1',
    kind: 'event',
    observedAt: new Date().toISOString(),
    platform: 'polymarket',
    unifiedEventId: 'polymarket:e1',
    title: 'Weather',
    markets: [marketArtifact()],
    ...changes,
  };
}

/**
 * The leg is the Yes side of the default market: condition "0xc1", token "11" and index 0 match
 * its first outcome, so change both together.
 */
export function comboLeg(changes: Partial<AssistantComboLeg> = {}): AssistantComboLeg {
  return {
    unifiedMarketId: 'polymarket:1',
    conditionId: '0xc1',
    normalOrderTokenId: '11',
    comboPositionId: '21',
    comboSide: 'YES',
    outcomeIndex: 0,
    outcomeLabel: 'Yes',
    marketTitle: 'Will it rain tomorrow?',
    catalogRevision: 'r1',
    ...changes,
  };
}

/** An action that the assistant prepared and the person has yet to review. */
export function actionDraft(
  payload: AssistantActionDraftArtifact['payload'],
  changes: Partial<AssistantActionDraftArtifact> = {},
): AssistantActionDraftArtifact {
  // The draft runs out 300,000 ms, or five minutes, after the call.
  return {
    id: 'draft-1',
    kind: 'action_draft',
    observedAt: new Date().toISOString(),
    action: 'review_prediction_trade',
    title: 'Buy Yes',
    expiresAt: new Date(Date.now() + 300_000).toISOString(),
    payload,
    ...changes,
  };
}
