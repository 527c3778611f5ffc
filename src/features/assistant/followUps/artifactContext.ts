/*
 * Turns a card from an answer into the small context item that tells the assistant what a question
 * is about. The switch on kind copies the fields that identify the thing and carries its title
 * over as the label, while optional ids go through given, which leaves out the empty ones. Items
 * drawn from the person's own holdings, orders or portfolio are marked private. A null result
 * means that the card adds no context.
 */
import type { AssistantContextItem } from '@/core/predictions/assistant/assistantProtocol';
import type { AssistantArtifact } from '@/core/predictions/assistant/assistantRecords';

/** Only those that are there: the assistant refuses empty ones. */
function given<Name extends string>(fields: Record<Name, string | null | undefined>) {
  // The truthiness test drops null, undefined and the empty string alike, so the key itself is
  // absent from the item. Object.fromEntries forgets which names it was given, hence the cast, and
  // Partial makes callers reckon with gaps.
  return Object.fromEntries(Object.entries(fields).filter(([, value]) => value)) as Partial<
    Record<Name, string>
  >;
}

/** Names the thing on a card in a question about it; null for a card that stands for nothing by itself. */
export function contextForAssistantArtifact(artifact: AssistantArtifact): AssistantContextItem | null {
  switch (artifact.kind) {
    case 'market': {
      const { kind, platform, unifiedMarketId, title: label, slug, conditionId } = artifact;
      return { kind, platform, unifiedMarketId, label, ...given({ slug, conditionId }) };
    }
    case 'event': {
      const { kind, platform, unifiedEventId, title: label, eventId, slug } = artifact;
      return { kind, platform, unifiedEventId, label, ...given({ eventId, slug }) };
    }
    case 'sports_game': {
      const { kind, gameId, title: label, slug } = artifact;
      return { kind, gameId, label, ...given({ slug }) };
    }
    case 'up_down_round': {
      const { kind, slug, asset, timeframe } = artifact;
      // A round's label is built from its two fields: asset "BTC" and timeframe "15m" give "BTC
      // 15m".
      return { kind, slug, asset, timeframe, label: `${asset} ${timeframe}` };
    }
    case 'position': {
      const { kind, platform, positionId, title: label, conditionId, outcomeTokenId } = artifact;
      return {
        kind,
        platform,
        positionId,
        label,
        private: true,
        ...given({ conditionId, outcomeTokenId }),
      };
    }
    case 'combo_position': {
      const { kind, comboPositionId, comboConditionId, title: label } = artifact;
      return { kind, platform: 'polymarket', comboPositionId, comboConditionId, label, private: true };
    }
    case 'order': {
      const { kind, platform, orderId, title: label, conditionId, outcomeTokenId } = artifact;
      return { kind, platform, orderId, label, private: true, ...given({ conditionId, outcomeTokenId }) };
    }
    case 'portfolio':
      return { kind: 'portfolio', label: 'My prediction portfolio', private: true };
    case 'action_draft': {
      // outcomeIndex is taken out here because given would drop the first outcome, whose index is
      // 0. The check against null further down lets 0 through and leaves out just null and
      // undefined.
      const { platform, unifiedMarketId, eventTitle: label, outcomeIndex, ...payload } = artifact.payload;
      // A draft stands for its market, so without a platform, a market id or a title there is
      // nothing to name. An empty string counts as missing too.
      if (!platform || !unifiedMarketId || !label) return null;
      const { slug, conditionId, outcomeTokenId } = payload;
      return {
        kind: 'market',
        platform,
        unifiedMarketId,
        label,
        ...given({ slug, conditionId, outcomeTokenId }),
        ...(outcomeIndex != null && { outcomeIndex }),
      };
    }
    case 'comparison':
      return null;
  }
}
