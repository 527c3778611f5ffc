import { View } from 'react-native';
import { feedStyles } from '@/features/cards/feed/PredictionMarketFeedRow';
import { GameCard, type GameCardProps, LiveGameCard, UpcomingGameCard } from './card/GameCard';

export { type GameCardProps, LiveGameCard, UpcomingGameCard };

/** A game card as the row of a list. */
export const GameCell = (props: GameCardProps) => (
  <View style={feedStyles.card}>
    <GameCard {...props} />
  </View>
);

export { GameCell as LiveGameCell, GameCell as UpcomingGameCell };
