import { describeUnanswered } from '@test/unanswered';
import { betOnRound } from './bets.fixture';
import { collectWinnings } from './collecting.fixture';
import { buyOutcome } from './exchange.fixture';

describeUnanswered({
  'a bet on a round': betOnRound,
  'an outcome of the exchange': buyOutcome,
  'collected winnings': collectWinnings(),
});
