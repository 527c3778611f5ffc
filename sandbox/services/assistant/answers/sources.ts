/*
 * Makes the citations that stand under an answer: live figures, the place where a result is read,
 * and guides to the app. Times come from the card or from the sandbox's clock.
 */
import type {
  AssistantArtifact,
  AssistantCitation,
} from '../../../../src/core/predictions/assistant/assistantRecords.ts';
import type { Sandbox } from '../../../sandbox.ts';
import type { WorldMarket } from '../../../world/markets/catalogue/worldModel.ts';
import { findRound, sourceOf } from '../../../world/markets/roundRecords.ts';

/**
 * Typed over every kind of card, so a new kind does not compile until it has a title here.
 */
const LIVE_TITLES: Record<AssistantArtifact['kind'], string> = {
  market: 'Live order book',
  event: 'Live order books',
  sports_game: 'Live scores and order books',
  up_down_round: 'Live round prices',
  position: 'Your positions',
  combo_position: 'Your Combos',
  order: 'Your orders',
  portfolio: 'Your account',
  comparison: 'Live order books',
  action_draft: 'Live order book',
};

/** Where a card's figures come from. */
export const liveSource = ({ id, kind, observedAt }: AssistantArtifact): AssistantCitation => ({
  id: `live:${id}`,
  kind: 'nuvra_live_data',
  title: LIVE_TITLES[kind],
  publisher: 'Nuvra',
  observedAt,
  artifactId: id,
});

/** Where the answer to the market's question will be read. */
export function resolutionUrl(sandbox: Sandbox, { event }: WorldMarket): string {
  // A round names its own source; other events get an address made from their slug.
  const round = findRound(sandbox, event.slug);
  return round ? sourceOf(round).resolutionSource : `https://results.example/${event.slug}`;
}

/**
 * The id is the event's, so markets of one event yield the same citation. Callers that list
 * several markets remove such repeats themselves.
 */
export function resolutionSource(sandbox: Sandbox, market: WorldMarket): AssistantCitation {
  const url = resolutionUrl(sandbox, market);
  return {
    id: `resolution:${market.event.id}`,
    kind: 'resolution_source',
    title: `What decides "${market.event.title}"`,
    publisher: new URL(url).hostname,
    observedAt: new Date(sandbox.now()).toISOString(),
    url,
  };
}

/** How something works in the app. */
export const guide = (sandbox: Sandbox, id: string, title: string): AssistantCitation => ({
  id: `guide:${id}`,
  kind: 'product_documentation',
  title,
  publisher: 'Nuvra',
  observedAt: new Date(sandbox.now()).toISOString(),
});
