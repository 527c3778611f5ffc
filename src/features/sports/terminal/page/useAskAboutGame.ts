import type { HubGame } from '@/core/sports/hubGame';
import { useAskAbout } from '@/features/assistant/entry/openAsk';
import { buildSportsGameAskParams } from '@/features/assistant/entry/privateContext';

/** Opens the assistant on the game; undefined while it can't be asked. */
export const useAskAboutGame = ({ gameId, slug, homeTeam, awayTeam }: HubGame) =>
  useAskAbout(() =>
    buildSportsGameAskParams({ gameId, slug, label: `${homeTeam.name} vs ${awayTeam.name}` }),
  );
