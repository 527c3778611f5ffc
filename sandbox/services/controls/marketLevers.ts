import { Refusal } from '../../api.ts';
import { addLever, field, type Option } from '../../levers.ts';
import type { Sandbox } from '../../sandbox.ts';
import type { WorldMarket } from '../../world/markets/catalogue/worldModel.ts';
import { needMarket } from '../../world/markets/marketViews.ts';
import {
  allEvents,
  closeMarket,
  disputeResult,
  proposeResult,
  resolutionOf,
  settleMarket,
} from '../../world/markets/world.ts';

export function undecidedMarkets(sandbox: Sandbox): Option[] {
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

function needUndecided(sandbox: Sandbox, name: string): WorldMarket {
  const market = needMarket(sandbox, name);
  // Shares may have been paid out by the first verdict.
  if (resolutionOf(sandbox, market)) throw new Refusal(409, 'SETTLED', 'This market is already settled.');
  return market;
}

const ACTIVITY_TRADES = /^\/api\/v1\/markets\/[^/]+\/trades$/;
const ANY_MARKET_TRADES = /^\/api\/v1\/(prediction-)?markets\/.+\/trades$/;

export function marketLevers(sandbox: Sandbox): void {
  // A test may also name it by its id or slug.
  const marketField = field.text('Market', { options: () => undecidedMarkets(sandbox) });
  const winnerField = field.oneOf('Winner', ['first', 'second']);

  addLever(sandbox, {
    path: '/markets/propose',
    name: 'Propose a result',
    about:
      'Ends trading in a market and puts forward the first or the second of the outcomes in its brackets.',
    fields: { market: marketField, winner: winnerField },
    run(values) {
      const market = needUndecided(sandbox, values.market);
      const winner = values.winner === 'first' ? 0 : 1;
      proposeResult(sandbox, market, winner);
      return { message: `Proposed for "${market.question}": ${market.outcomes[winner]}.` };
    },
  });

  addLever(sandbox, {
    path: '/markets/dispute',
    name: 'Dispute a result',
    about: 'Contests the result that was proposed for a market.',
    fields: { market: marketField },
    run(values) {
      const market = needUndecided(sandbox, values.market);
      if (!disputeResult(sandbox, market)) throw new Refusal(409, 'NOT_PROPOSED', 'Propose a result first.');
      return { message: `The result of "${market.question}" is disputed.` };
    },
  });

  addLever(sandbox, {
    path: '/markets/close',
    name: 'Close a market',
    about: 'Ends trading in a market while its question is still open.',
    fields: { market: marketField },
    run(values) {
      const market = needUndecided(sandbox, values.market);
      closeMarket(sandbox, market);
      return { message: `"${market.question}" takes no more orders.` };
    },
  });

  addLever(sandbox, {
    path: '/markets/settle',
    name: 'Settle a market',
    about:
      'Decides a market now, for the first or the second of the outcomes in its brackets, or 50/50: then each pays half.',
    fields: { market: marketField, winner: field.oneOf('Winner', ['first', 'second', 'neither']) },
    run(values) {
      const market = needUndecided(sandbox, values.market);
      const winner = values.winner === 'first' ? 0 : 1;
      const isSplit = values.winner === 'neither';
      settleMarket(sandbox, market, winner, isSplit);
      return { message: `"${market.question}" is settled: ${isSplit ? '50/50' : market.outcomes[winner]}.` };
    },
  });

  addLever(sandbox, {
    path: '/markets/trades/fail',
    name: 'Fail the trades read',
    about:
      'The latest trades of every market get an error, from the first source or from both, until requests are let through again.',
    fields: {
      sources: field.oneOf('Sources', ['first', 'both']),
      times: field.optional(field.number('Times', { example: 'always' })),
    },
    run({ sources, times = Number.POSITIVE_INFINITY }) {
      const path = sources === 'both' ? ANY_MARKET_TRADES : ACTIVITY_TRADES;
      sandbox.faults.add({ kind: 'error', status: 503, path, times });
      return { message: 'Reading trades fails.' };
    },
  });
}
