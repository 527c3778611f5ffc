import { formatUnits } from 'viem';
import { backend, bodyOf, digest, type Json, needText, Refusal, stableId } from '../../api.ts';
import { addLever, field, type Option } from '../../levers.ts';
import type { Sandbox } from '../../sandbox.ts';
import {
  depositIntentOf,
  deposits,
  type Intent,
  payInto,
  settleArrivals,
  stageOf,
  type Transfer,
} from '../../world/money/depositIntents.ts';
import { addressesOf, solanaAddress } from '../../world/money/holdings.ts';
import { personById, requireCaller } from '../../world/people/people.ts';
import { CHAINS, LISTED_TOKENS, type ListedToken } from '../../world/tokens/catalogue.ts';

/** Deposits into cash: the ways to pay, the addresses given out, and the receipts. */

const ZERO_ADDRESS = `0x${'0'.repeat(40)}`;

const DEPOSITABLE = LISTED_TOKENS.filter(
  (token) => token.chainID !== 'robinhood' && (token.is_native || token.categories.includes('stablecoin')),
);

const networkOf = (token: ListedToken) => ({
  key: `${token.chainID}-${token.symbol.toLowerCase()}`,
  name: CHAINS[token.chainID].name,
  chainId: String(CHAINS[token.chainID].relayId),
  provider: token.symbol === 'pUSD' ? 'polymarket-direct' : 'relay-deposit-address',
  addressFamily: token.chainID === 'solana' ? 'svm' : 'evm',
  decimals: token.decimals,
  ...(!token.is_native && { tokenContract: token.address }),
  requiresAmount: false,
  minAmountUsd: '1',
  maxAmountUsd: '50000',
});

function options(): Json[] {
  const symbols = [...new Set(DEPOSITABLE.map(({ symbol }) => symbol))];
  return symbols.map((symbol) => {
    const tokens = DEPOSITABLE.filter((token) => token.symbol === symbol);
    return {
      id: `polymarket-${symbol.toLowerCase()}`,
      destination: 'polymarket',
      kind: 'cash',
      symbol,
      name: tokens[0]?.name,
      logoUri: tokens[0]?.logoURI,
      networks: tokens.map(networkOf),
    };
  });
}

export function depositOptions(sandbox: Sandbox): void {
  sandbox.onTick(1000, () => settleArrivals(sandbox));

  addLever(sandbox, {
    path: '/deposits/:address',
    name: 'Pay into a deposit address',
    about: 'Sends money to an address that the app gave out; twelve seconds later it is cash.',
    fields: {
      address: field.text('Address', { options: () => addressOptions(sandbox) }),
      amount: field.optional(field.amount('Amount')),
    },
    run({ address, amount = '25' }) {
      if (!payInto(sandbox, address, amount)) throw new Refusal(404, 'NOT_FOUND', 'Unknown address');
      return { message: `${amount} arrived at ${address}.` };
    },
  });

  backend(sandbox, (routes) => {
    routes.get('/v1/funding/deposit-options', (c) => c.json({ options: options() }));
    routes.post('/v1/funding/deposit-intents', async (c) => {
      const person = requireCaller(sandbox, c);
      const body = await bodyOf(c);
      const key = c.req.header('x-idempotency-key');
      const { creations } = deposits(sandbox);
      const { made } = creations.once(person.id, key, body, () => createIntent(sandbox, person.id, body));
      return c.json({ success: true, intent: intentRecord(sandbox, made) }, 201);
    });
    routes.get('/v1/funding/deposit-intents', (c) => {
      const person = requireCaller(sandbox, c);
      settleArrivals(sandbox);
      const { intents, transfers } = deposits(sandbox);
      const mine = [...intents.values()].filter(({ ownerId }) => ownerId === person.id).reverse();
      const records = mine.flatMap((intent) => [
        ...transfers
          .filter(({ routeId }) => routeId === intent.routeId)
          .map((one) => receipt(sandbox, intent, one)),
        intentRecord(sandbox, intent),
      ]);
      return c.json({ success: true, intents: records.slice(0, Number(c.req.query('limit') ?? 100)) });
    });
    const asked = (id: string, personId: string): Intent => {
      settleArrivals(sandbox);
      return depositIntentOf(sandbox, personId, id);
    };
    routes.get('/v1/funding/deposit-intents/:id', (c) => {
      const intent = asked(c.req.param('id'), requireCaller(sandbox, c).id);
      return c.json({ success: true, intent: intentRecord(sandbox, intent) });
    });
    routes.get('/v1/funding/deposit-intents/:id/status', (c) => {
      const intent = asked(c.req.param('id'), requireCaller(sandbox, c).id);
      const record = intentRecord(sandbox, intent);
      const arrived = deposits(sandbox).transfers.filter(({ routeId }) => routeId === intent.routeId);
      return c.json({
        intent: record,
        status: record.status,
        route: {
          id: intent.routeId,
          monitoring: 'watching',
          lastCheckedAt: new Date(sandbox.now()).toISOString(),
          nextCheckAt: new Date(sandbox.now() + 15_000).toISOString(),
          unattributedCount: 0,
        },
        transfers: arrived.map((transfer) => receipt(sandbox, intent, transfer)),
      });
    });
  });
}

function addressOptions(sandbox: Sandbox): Option[] {
  const options = [...deposits(sandbox).intents.values()].map(({ depositAddress, ownerId, token }) => ({
    value: depositAddress,
    label: `${token.symbol} on ${CHAINS[token.chainID].name}: ${depositAddress}`,
    group: personById(sandbox, ownerId)?.email,
  }));
  return [...new Map(options.map((option) => [option.value, option])).values()];
}

function createIntent(sandbox: Sandbox, ownerId: string, body: Json): Intent {
  const networkKey = needText(body, 'networkKey');
  const token = DEPOSITABLE.find(
    (one) => networkOf(one).key === networkKey && one.symbol === body.assetSymbol,
  );
  if (body.destination !== 'polymarket' || body.assetKind !== 'cash' || !token) {
    throw new Refusal(422, 'ROUTE_NOT_AVAILABLE', 'This asset cannot be added over this network.');
  }
  // One address for each person and network: old intents keep receiving.
  const routeId = stableId('deposit route', ownerId, networkKey);
  const intent: Intent = {
    id: stableId('deposit', ownerId, deposits(sandbox).intents.size),
    ownerId,
    token,
    purpose: typeof body.purpose === 'string' ? body.purpose : 'onchain_transfer',
    ...(typeof body.amountFormatted === 'string' && { amountFormatted: body.amountFormatted }),
    routeId,
    depositAddress:
      token.chainID === 'solana'
        ? solanaAddress('deposit', routeId)
        : `0x${digest('deposit', routeId).slice(0, 40)}`,
    createdAt: sandbox.now(),
  };
  deposits(sandbox).intents.set(intent.id, intent);
  const owner = personById(sandbox, ownerId)?.email;
  sandbox.tell(
    `${owner} can be sent ${token.symbol} on ${CHAINS[token.chainID].name}: POST /sandbox/deposits/${intent.depositAddress} {"amount": "25"}`,
  );
  return intent;
}

function intentRecord(sandbox: Sandbox, intent: Intent): Json {
  const { token, ownerId, createdAt } = intent;
  const network = networkOf(token);
  const arrived = deposits(sandbox).transfers.findLast(
    ({ routeId, arrivedAt }) => routeId === intent.routeId && arrivedAt >= createdAt,
  );
  return {
    id: intent.id,
    userId: ownerId,
    destination: 'polymarket',
    assetKind: 'cash',
    assetSymbol: token.symbol,
    assetName: token.name,
    purpose: intent.purpose,
    provider: network.provider,
    routeId: intent.routeId,
    originChainId: network.chainId,
    originNetworkName: network.name,
    originAddressFamily: network.addressFamily,
    originCurrency: token.is_native ? ZERO_ADDRESS : token.address,
    ...(!token.is_native && { originTokenContract: token.address }),
    originDecimals: token.decimals,
    depositAddress: intent.depositAddress,
    destinationAddress: addressesOf(sandbox, ownerId).venue,
    ...(intent.amountFormatted && { amountFormatted: intent.amountFormatted }),
    status: arrived ? stageOf(sandbox, arrived) : 'waiting',
    warnings: [`Send only ${token.symbol} on ${network.name} to this address.`],
    recordKind: 'address',
    createdAt: new Date(createdAt).toISOString(),
    updatedAt: new Date(arrived?.arrivedAt ?? createdAt).toISOString(),
  };
}

function receipt(sandbox: Sandbox, intent: Intent, transfer: Transfer): Json {
  const status = stageOf(sandbox, transfer);
  const completedAt = new Date(transfer.arrivedAt + 12_000).toISOString();
  return {
    ...intentRecord(sandbox, intent),
    id: transfer.id,
    recordKind: 'transfer',
    amount: String(transfer.amount),
    amountFormatted: formatUnits(transfer.amount, intent.token.decimals),
    status,
    createdAt: new Date(transfer.arrivedAt).toISOString(),
    updatedAt: new Date(sandbox.now()).toISOString(),
    ...(status === 'completed' && { completedAt }),
  };
}
