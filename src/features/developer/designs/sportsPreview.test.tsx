import { screen } from '@testing-library/react';
import { LiveGameCard } from '@/features/sports/hub/card/GameCard';
import { renderSettled } from '@/ui/controls/renderSettled';
import { sportsPreviewGame, sportsPreviewThreeWayGame } from './sportsPreview.fixture';

test.each([
  ['two', sportsPreviewGame, ['58¢', '44¢']],
  ['three', sportsPreviewThreeWayGame, ['58¢', '6¢', '38¢']],
])('the game with %s outcomes is drawn with all of them', async (_, game, odds) => {
  const stay = () => undefined;
  await renderSettled(
    <LiveGameCard
      game={game}
      isBookmarked={false}
      onPress={stay}
      onQuickBet={stay}
      onToggleBookmark={stay}
    />,
  );
  const results = screen.getAllByTestId(/^sports\.gameCard\.(home|draw|away)$/);
  expect(results.map(({ textContent }) => /\d+¢$/.exec(textContent ?? '')?.[0])).toEqual(odds);
});
