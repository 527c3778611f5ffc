import { ANALYTICS_EVENTS } from '@/core/analytics/events';
import { track } from '@/core/analytics/track';
import type { AssistantArtifact } from '@/core/predictions/assistant/assistantRecords';
import { openScreen } from '@/frame/navigationGuard';
import {
  getPredictionDetailRoute,
  getPredictionSportsGameRoute,
  getPredictionUpOrDownRoute,
} from '@/frame/routes/predictionRoutes';

export const openOwnPositions = (): void => openScreen('/prediction/positions');
/** The search beside the assistant. */
export const openSearch = (): void => openScreen('/ask/exact?scope=markets');
export const openMarketPage = (slug: string): void => openScreen(getPredictionDetailRoute(slug));

/** Opens the page of what a card shows, if it has one. */
export function openArtifact(artifact: AssistantArtifact) {
  switch (artifact.kind) {
    case 'market':
    case 'event': {
      const { kind, slug, platform } = artifact;
      if (!slug) return;
      void track(ANALYTICS_EVENTS.ASK_NUVRA_MARKET_OPENED, {
        feature: 'ask_nuvra',
        platform,
        artifact_kind: kind,
      });
      return openMarketPage(slug);
    }
    case 'sports_game':
      return openScreen(getPredictionSportsGameRoute(artifact.gameId));
    case 'up_down_round':
      return openScreen(getPredictionUpOrDownRoute(artifact.slug));
    case 'position':
    case 'combo_position':
    case 'order':
    case 'portfolio':
      return openOwnPositions();
    case 'comparison':
    case 'action_draft':
      return;
  }
}
