import { Refusal } from '../../api.ts';
import { addLever, field, type Option } from '../../levers.ts';
import type { Sandbox } from '../../sandbox.ts';
import { needMarket } from '../../world/markets/marketViews.ts';
import { allEvents, resolutionOf, settleMarket } from '../../world/markets/world.ts';

function undecidedMarkets(sandbox: Sandbox): Option[] {
  return allEvents(sandbox)
    .sort((one, other) => other.volume24h - one.volume24h)
    .flatMap(({ markets }) => markets)
    .filter((market) => !resolutionOf(sandbox, market))
    .map(({ conditionId, question, outcomes, event }) => ({
      value: conditionId,
      label: `${question} (${outcomes.join(' / ')})`,
      group: event.title,
    }));
}

export function marketLevers(sandbox: Sandbox): void {
  addLever(sandbox, {
    path: '/markets/settle',
    name: 'Settle a market',
    about: 'Decides a market now, for the first or the second of the outcomes in its brackets.',
    fields: {
      // A test may also name it by its id or slug.
      market: field.text('Market', { options: () => undecidedMarkets(sandbox) }),
      winner: field.oneOf('Winner', ['first', 'second']),
    },
    run(values) {
      const market = needMarket(sandbox, values.market);
      // Shares may have been paid out by the first verdict.
      if (resolutionOf(sandbox, market)) throw new Refusal(409, 'SETTLED', 'This market is already settled.');
      const winner = values.winner === 'first' ? 0 : 1;
      settleMarket(sandbox, market, winner);
      return { message: `"${market.question}" is settled: ${market.outcomes[winner]}.` };
    },
  });
}
