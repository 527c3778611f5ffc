import type {
  AssistantArtifact,
  AssistantCitation,
} from '../../../../src/core/predictions/assistant/assistantRecords.ts';
import type { Json } from '../../../api.ts';
import type { Sandbox } from '../../../sandbox.ts';
import type { Person } from '../../../world/people/people.ts';
import type { Subject } from './subjects.ts';

export interface Question {
  sandbox: Sandbox;
  person: Person;
  /** Where pictures are served. */
  origin: string;
  /** In lower case, with single blanks. */
  text: string;
  /** What was attached. */
  attached: readonly Subject[];
  /** What the last answer was about. */
  earlier: readonly Subject[];
}

export interface Reply {
  /** Markdown. */
  text: string;
  cards: AssistantArtifact[];
  sources: AssistantCitation[];
  /** It used the person's own holdings, orders or cash. */
  isPrivate: boolean;
  /** What "it" means in the next question. */
  about: Json[];
}

type Extras = Partial<Pick<Reply, 'cards' | 'sources' | 'isPrivate'>>;

export const reply = (paragraphs: readonly (string | false | undefined)[], extras: Extras = {}): Reply => ({
  text: paragraphs.filter(Boolean).join('\n\n'),
  cards: [],
  sources: [],
  isPrivate: false,
  ...extras,
  about: (extras.cards ?? []).flatMap(referenceTo),
});

/** A card, by the ids that an attached thing has, too. A drafted trade is about its market. */
function referenceTo(card: AssistantArtifact): Json[] {
  switch (card.kind) {
    case 'market':
      return [{ kind: card.kind, unifiedMarketId: card.unifiedMarketId }];
    case 'event':
      return [{ kind: card.kind, unifiedEventId: card.unifiedEventId }];
    case 'sports_game':
      return [{ kind: card.kind, gameId: card.gameId }];
    case 'up_down_round':
      return [{ kind: card.kind, slug: card.slug }];
    case 'position':
      return [{ kind: card.kind, positionId: card.positionId }];
    case 'combo_position':
      return [{ kind: card.kind, comboPositionId: card.comboPositionId }];
    case 'order':
      return [{ kind: card.kind, orderId: card.orderId }];
    case 'portfolio':
      return [{ kind: card.kind }];
    case 'comparison':
      return [];
    case 'action_draft': {
      const { unifiedMarketId, outcomeIndex, comboSelections } = card.payload;
      const drafted = comboSelections ?? (unifiedMarketId ? [{ unifiedMarketId, outcomeIndex }] : []);
      return drafted.map((one) => ({
        kind: 'market',
        unifiedMarketId: one.unifiedMarketId,
        outcomeIndex: one.outcomeIndex,
      }));
    }
  }
}
