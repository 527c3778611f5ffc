/*
 * Connects the simulated exchange to the sandbox's web app: info requests, signed-action envelopes
 * and a socket for each network, plus a backend route for the builder's fee. Bodies are validated
 * inside `reading`, which turns the outcome of a handler into an HTTP status. Both networks work
 * on the same sandbox state, and a regular tick keeps its accounts up to date between requests.
 */
import type { Context } from 'hono';
import * as v from 'valibot';
import { backend } from '../../api.ts';
import type { Sandbox } from '../../sandbox.ts';
import { allAccounts, BUILDER } from '../../world/hyperliquid/accounts.ts';
import { catchUp } from '../../world/hyperliquid/orders.ts';
import { countAnswer, isWithinLimit, noteInfo, refusalOf } from '../../world/hyperliquid/traffic.ts';
import { Envelope } from './exchange/actions.ts';
import { answerAction } from './exchange/exchange.ts';
import { answerInfo } from './info/info.ts';
import { exchangeLevers } from './levers.ts';
import { exchangeSocket } from './socket.ts';
import { Typed } from './wire.ts';

/**
 * Thrown by a handler over its limit and turned into a 429 by `reading`; it never leaves this
 * module.
 */
class TooManyRequests extends Error {}

const HOSTS = [
  ['/hyperliquid', 'Mainnet'],
  ['/hyperliquid-testnet', 'Testnet'],
] as const;

/** Answers with JSON what can be read. Where the exchange has no answer, it fails without saying why. */
const reading = (answer: (body: unknown) => unknown) => async (c: Context) => {
  try {
    // A body that is not JSON becomes `undefined`, fails the schema and ends as a 422. An answer
    // of `undefined` gives a 500, whereas `null` is a real answer with status 200.
    const answered = answer(await c.req.json().catch(() => undefined));
    return Response.json(answered ?? null, { status: answered === undefined ? 500 : 200 });
  } catch (error) {
    if (error instanceof TooManyRequests) return c.json(null, 429);
    if (!v.isValiError(error)) throw error;
    return c.text('Failed to deserialize the JSON body into the target type', 422);
  }
};

/** The exchange on both of its networks, and what the backend says about the app's fee there. */
export function hyperliquid(sandbox: Sandbox): void {
  for (const [host, network] of HOSTS) {
    sandbox.app.post(
      `${host}/info`,
      reading((body) => {
        const request = v.parse(Typed, body);
        // The request is noted before the limit is checked, so refused ones are noted too.
        // `countAnswer` runs last and so sees only requests that got through `answerInfo`.
        noteInfo(sandbox, request);
        if (!isWithinLimit(sandbox, request.type)) throw new TooManyRequests();
        if (refusalOf(sandbox, 'info', request.type)) return undefined;
        const answer = answerInfo(sandbox, request);
        countAnswer(sandbox, request.type, answer);
        return answer;
      }),
    );
    sandbox.app.post(
      `${host}/exchange`,
      reading((body) => answerAction(sandbox, v.parse(Envelope, body), network)),
    );
    exchangeSocket(sandbox, `${host}/ws`);
  }
  // Brings accounts forward even when nobody asks for them, since `currentAccount` does so only on
  // a read.
  sandbox.onTick(500, () => {
    for (const account of allAccounts(sandbox)) catchUp(sandbox, account);
  });

  exchangeLevers(sandbox);

  backend(sandbox, (routes) => {
    // The fee is kept in tenths of a basis point: 30 would be 0.03 percent, or 0.0003 as a
    // decimal.
    routes.get('/hyperliquid/builder-config', (c) =>
      c.json({
        success: true,
        data: {
          builderAddress: BUILDER.address,
          builderFee: BUILDER.fee,
          maxBuilderFeeRate: BUILDER.maxFeeRate,
          builderFeePercent: BUILDER.fee / 1000,
          builderFeeDecimal: BUILDER.fee / 100_000,
        },
      }),
    );
  });
}
