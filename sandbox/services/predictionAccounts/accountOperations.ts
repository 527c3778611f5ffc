/*
 * Keeps the long-running operations of a prediction account in sandbox state and serves them over
 * HTTP. A route first checks the caller and the headers with contract, then makes an operation
 * with create or finds one with need, may start it with submit, and answers through record. No
 * timer drives the progress: record calls advance, which works out from the sandbox clock how far
 * a submitted operation has come. The stored state is therefore brought up to date only when it is
 * read through record.
 */
import type { Context } from 'hono';
import { backend, bodyOf, createRepeats, type Json, notFound, Refusal, stableId } from '../../api.ts';
import { defineState, type Sandbox } from '../../sandbox.ts';
import { findMarket, resolutionOf } from '../../world/markets/world.ts';
import { steering } from '../../world/money/steering.ts';
import { requireCaller } from '../../world/people/people.ts';

/** Operations on a prediction account over version 2: relay funding, readiness and condition settlements. */
interface Operation {
  id: string;
  kind: 'funding' | 'readiness' | 'settlement';
  ownerId: string;
  accountId: string;
  request: Json;
  state: 'prepared' | 'submitted' | 'confirming' | 'confirmed';
  /**
   * Epoch milliseconds at which the present state began, not the time of the last read.
   */
  updatedAt: number;
}

/**
 * need looks operations up by id in known, while create asks repeats before it makes anything.
 */
const operations = defineState(() => ({
  known: new Map<string, Operation>(),
  repeats: createRepeats<Operation>(),
}));

/**
 * The order counts: advance takes the next entry as the next state. The state prepared is left out
 * because only submit leads out of it.
 */
const STATES = ['submitted', 'confirming', 'confirmed'] as const;

/**
 * Moves one state on for each full stageMs since updatedAt. With stageMs 1000, an operation
 * submitted at 5000 and read at 7500 became confirming at 6000 and confirmed at 7000. A prepared
 * operation stays as it is, and one that reaches the state in stuckIn waits there for as long as
 * the steering says so.
 */
function advance(sandbox: Sandbox, operation: Operation): Operation {
  const { stageMs, stuckIn } = steering(sandbox);
  while (
    (operation.state === 'submitted' || operation.state === 'confirming') &&
    operation.state !== stuckIn &&
    sandbox.now() >= operation.updatedAt + stageMs
  ) {
    operation.state = STATES[STATES.indexOf(operation.state) + 1] ?? 'confirmed';
    // Adding the stage length instead of taking the present time lets one late read arrive at the
    // same times as many early ones, as long as stageMs does not change.
    operation.updatedAt += stageMs;
  }
  return operation;
}

export function accountOperations(sandbox: Sandbox): void {
  const record = (operation: Operation): Json => {
    const { id, state, request, updatedAt, accountId } = advance(sandbox, operation);
    return {
      operationId: id,
      predictionAccountId: accountId,
      state,
      updatedAt: new Date(updatedAt).toISOString(),
      ...request,
    };
  };

  /** Version 2 wants a key for every write and names its contract in every call. */
  const contract = (c: Context): string => {
    const { id } = requireCaller(sandbox, c);
    if (!c.req.header('x-nuvra-contract-version')) {
      throw new Refusal(400, 'CONTRACT_VERSION_REQUIRED', 'X-Nuvra-Contract-Version is required.');
    }
    // Reads do without the key; they need only the caller and the contract header.
    if (c.req.method === 'POST' && !c.req.header('idempotency-key')) {
      throw new Refusal(400, 'IDEMPOTENCY_KEY_REQUIRED', 'Idempotency-Key is required.');
    }
    return id;
  };

  const create = (
    c: Context,
    ownerId: string,
    kind: Operation['kind'],
    request: Json,
    id?: string,
  ): Operation => {
    const { known, repeats } = operations(sandbox);
    const accountId = c.req.param('account') ?? '';
    const key = c.req.header('idempotency-key');
    // The callback both makes the operation and registers it, so known gains an entry only when
    // repeats.once runs it.
    return repeats.once(ownerId, key, { kind, accountId, request }, () => {
      const made: Operation = {
        id: id ?? stableId(kind, ownerId, key),
        kind,
        ownerId,
        accountId,
        request,
        state: 'prepared',
        updatedAt: sandbox.now(),
      };
      known.set(made.id, made);
      return made;
    }).made;
  };
  // An operation of another owner, account or kind is answered just like an unknown id, so a
  // caller cannot tell that it exists.
  const need = (c: Context, ownerId: string, kind: Operation['kind']): Operation => {
    const found = operations(sandbox).known.get(c.req.param('id') ?? '');
    const isTheirs = found?.ownerId === ownerId && found.accountId === c.req.param('account');
    if (!found || !isTheirs || found.kind !== kind) throw notFound('This operation');
    return found;
  };
  const submit = (operation: Operation): Operation => {
    if (operation.state === 'prepared') {
      operation.state = 'submitted';
      // The stages count from the submission. With the time of creation left in place, an
      // operation prepared long ago would be confirmed on its first read.
      operation.updatedAt = sandbox.now();
    }
    return operation;
  };

  backend(sandbox, (routes) => {
    const account = '/v2/prediction-accounts/:account';

    routes.get(`${account}/funding-readiness`, (c) => {
      contract(c);
      const { predictionAccountRevision, walletAccountId, walletAccountRevision } = c.req.query();
      return c.json({
        data: { ready: true, predictionAccountRevision, walletAccountId, walletAccountRevision },
      });
    });
    routes.post(`${account}/funding-operations`, async (c) => {
      const owner = contract(c);
      return c.json({ data: record(create(c, owner, 'funding', await bodyOf(c))) }, 201);
    });
    routes.get(`${account}/funding-operations/:id`, (c) =>
      c.json({ data: record(need(c, contract(c), 'funding')) }),
    );
    routes.post(`${account}/funding-operations/:id/signing-capabilities`, (c) => {
      const operation = need(c, contract(c), 'funding');
      // The expiry lies a minute ahead of this request and is not stored; the capability id
      // depends on the operation alone.
      const expiresAt = new Date(sandbox.now() + 60_000).toISOString();
      return c.json({ data: { signingCapabilityId: stableId('capability', operation.id), expiresAt } }, 201);
    });
    routes.post(`${account}/funding-operations/:id/submission`, (c) =>
      c.json({ data: record(submit(need(c, contract(c), 'funding'))) }, 202),
    );

    routes.post(`${account}/readiness-operations/:id/submission`, async (c) => {
      const owner = contract(c);
      const { signedTransactions } = await bodyOf(c);
      if (!Array.isArray(signedTransactions)) {
        throw new Refusal(400, 'INVALID_REQUEST', 'signedTransactions is required.');
      }
      // Only the number of transactions is kept, so that is all later reads can tell of them. This
      // kind has no separate preparing call: it is created and submitted in one request.
      const request = { transactionCount: signedTransactions.length };
      return c.json({ data: record(submit(create(c, owner, 'readiness', request, c.req.param('id')))) }, 202);
    });
    routes.get(`${account}/readiness-operations/:id/submission`, (c) =>
      c.json({ data: record(need(c, contract(c), 'readiness')) }),
    );

    routes.post(`${account}/condition-settlements`, async (c) => {
      const owner = contract(c);
      const body = await bodyOf(c);
      const market = findMarket(sandbox, String(body.conditionId));
      if (!market) throw notFound('This condition');
      // Both refusals come before create, so a request for an unknown or undecided market leaves
      // no operation behind and does not use up its key.
      if (!resolutionOf(sandbox, market)) {
        throw new Refusal(409, 'CONDITION_NOT_RESOLVED', 'This market has not been decided yet.');
      }
      return c.json({ data: record(create(c, owner, 'settlement', body)) }, 201);
    });
    routes.get(`${account}/condition-settlements/:id`, (c) =>
      c.json({ data: record(need(c, contract(c), 'settlement')) }),
    );
    routes.post(`${account}/condition-settlements/:id/submission`, (c) =>
      c.json({ data: record(submit(need(c, contract(c), 'settlement'))) }, 202),
    );
  });
}
