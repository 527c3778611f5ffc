import { useLocalSearchParams } from 'expo-router';
import { useGame } from '@/core/sports/data/useGame';
import { firstParam } from '@/frame/routeParams';
import { useIsInFront } from '@/ui/charts/surface/useIsInFront';
import { ScreenWrapper } from '@/ui/layout/ScreenWrapper';
import { GamePage } from './page/GamePage';
import { GamePageState } from './page/GamePageState';

/** Markets open and close during a game. Scores and prices come live. */
const POLL_MS = 60_000;

/** The screen of "/sports/game/[gameId]": one game, and everything that can be bet on in it. */
export function GameTerminalScreen() {
  const gameId = firstParam(useLocalSearchParams().gameId);
  const isInFront = useIsInFront();
  // Nobody tells a covered screen what happens: it asks when it comes back.
  const query = useGame(gameId, { enabled: isInFront, staleTime: 0, pollMs: POLL_MS });
  const game = query.data;
  return (
    <ScreenWrapper useSafeArea={!game} testID="sports.gameDetail">
      {game ? (
        <GamePage
          key={gameId}
          game={game}
          isInFront={isInFront}
          onRetry={query.isError ? () => void query.refetch() : undefined}
        />
      ) : (
        <GamePageState gameId={gameId} query={query} />
      )}
    </ScreenWrapper>
  );
}
