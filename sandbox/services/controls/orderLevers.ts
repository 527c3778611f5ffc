import { addLever, field } from '../../levers.ts';
import type { Sandbox } from '../../sandbox.ts';
import { BOOK_SHAPES, shapeBook } from '../../world/markets/bookShapes.ts';
import { needMarket } from '../../world/markets/marketViews.ts';
import { ORDER_MISHAPS, steerOrders } from '../../world/venue/orderTickets.ts';
import { undecidedMarkets } from './marketLevers.ts';

/** Levers that make orders and books go wrong. */
export function orderLevers(sandbox: Sandbox): void {
  addLever(sandbox, {
    path: '/orders',
    name: 'Steer orders',
    about:
      'From now on orders are rejected, filled by half or not at all, answered late, answered without the receipt of their fill, prepared for the other token, can’t be cancelled, or are forgotten once they have ended.',
    fields: {
      mishap: field.oneOf('What happens', ORDER_MISHAPS),
      lateMs: field.optional(field.number('A late answer or receipt takes (ms)', { example: '32000' })),
    },
    run({ mishap, lateMs }) {
      steerOrders(sandbox, { mishap, ...(lateMs !== undefined && { lateMs }) });
      return { message: `Orders are steered: ${mishap}.` };
    },
  });

  addLever(sandbox, {
    path: '/orders',
    method: 'DELETE',
    name: 'Let orders go as usual',
    about: 'Ends the steering of orders.',
    fields: {},
    run() {
      steerOrders(sandbox, { mishap: null });
      return { message: 'Orders go as usual.' };
    },
  });

  addLever(sandbox, {
    path: '/markets/book',
    name: 'Shape a book',
    about:
      "Makes an outcome's book thin, wide, without sellers (one-sided), without bids, or silent for over a minute.",
    fields: {
      market: field.text('Market', { options: () => undecidedMarkets(sandbox) }),
      shape: field.oneOf('Shape', [...BOOK_SHAPES, 'usual']),
      outcome: field.optional(field.oneOf('Outcome', ['first', 'second'])),
    },
    run({ shape, outcome, ...values }) {
      const market = needMarket(sandbox, values.market);
      shapeBook(market, shape === 'usual' ? null : shape, sandbox.now(), outcome === 'second' ? 1 : 0);
      return { message: `The book of "${market.question}" is ${shape}.` };
    },
  });
}
