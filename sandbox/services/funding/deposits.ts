/*
 * Serves the funding endpoints and the sandbox levers that simulate payments and mishaps. A
 * created intent is checked against the routes, given an address and stored in the sandbox's
 * deposit state; the lever then pays into that address, and settled arrivals show up in later
 * reads. Each endpoint identifies its caller first, and the reads of intents settle arrivals
 * before they build a record. The record shapes come from depositRecords.ts.
 */
import { formatUnits, parseUnits } from 'viem';
import { backend, bodyOf, idOf, type Json, needText, numberOf, Refusal, stableId } from '../../api.ts';
import { addLever, field, type Option } from '../../levers.ts';
import type { Sandbox } from '../../sandbox.ts';
import {
  DEPOSIT_MISHAPS,
  depositIntentOf,
  deposits,
  type Intent,
  payInto,
  settleArrivals,
  steerDeposits,
} from '../../world/money/depositIntents.ts';
import {
  DEPOSIT_ROUTES,
  type DepositRoute,
  isDirect,
  receivingAddress,
} from '../../world/money/depositRoutes.ts';
import { addressesOf } from '../../world/money/holdings.ts';
import { personById, requireCaller } from '../../world/people/people.ts';
import { tokenPrice } from '../../world/tokens/catalogue.ts';
import {
  depositOptionRecords,
  falsified,
  intentRecord,
  listRecords,
  statusRecord,
} from './depositRecords.ts';

/** Deposits into cash and into people's wallets: the ways to pay, the addresses given out, and the receipts. */
export function depositOptions(sandbox: Sandbox): void {
  // Settling also runs on a tick, so arrivals are processed even while nobody reads deposits.
  sandbox.onTick(1000, () => settleArrivals(sandbox));
  addLevers(sandbox);

  backend(sandbox, (routes) => {
    routes.get('/v1/funding/deposit-options', (c) => {
      requireCaller(sandbox, c);
      return c.json({ options: depositOptionRecords() });
    });
    routes.post('/v1/funding/deposit-intents', async (c) => {
      const person = requireCaller(sandbox, c);
      const body = await bodyOf(c);
      const key = c.req.header('x-idempotency-key');
      const { creations } = deposits(sandbox);
      // createIntent goes in as a callback because each run stores another intent. The caller, the
      // idempotency header and the body go with it, so that the decision to run it lies with once.
      const { made } = creations.once(person.id, key, body, () => createIntent(sandbox, person.id, body));
      // Only the answer is falsified; the stored intent keeps its true values, and payments go on
      // matching it.
      const intent = falsified(sandbox, made, intentRecord(sandbox, made));
      return c.json({ success: true, intent }, 201);
    });
    routes.get('/v1/funding/deposit-intents', (c) => {
      const person = requireCaller(sandbox, c);
      const { destination, monitoringOnly } = c.req.query();
      settleArrivals(sandbox);
      // An absent or empty destination accepts all routes. Only the exact text "true" for
      // monitoringOnly leaves out direct routes, which pay straight into the person's own
      // accounts.
      const records = listRecords(
        sandbox,
        person.id,
        (route) =>
          (!destination || route.destination === destination) &&
          (monitoringOnly !== 'true' || !isDirect(route)),
      );
      // The limit cuts the merged list, newest first, so addresses and receipts count together
      // towards it.
      return c.json({ success: true, intents: records.slice(0, numberOf(c, 'limit', 100)) });
    });
    routes.get('/v1/funding/deposit-intents/:id', (c) => {
      const person = requireCaller(sandbox, c);
      // Settling has to come before the record is built, or a payment that is due would still be
      // shown in its earlier state.
      settleArrivals(sandbox);
      const intent = depositIntentOf(sandbox, person.id, idOf(c));
      return c.json({ success: true, intent: falsified(sandbox, intent, intentRecord(sandbox, intent)) });
    });
    routes.get('/v1/funding/deposit-intents/:id/status', (c) => {
      const person = requireCaller(sandbox, c);
      settleArrivals(sandbox);
      return c.json(statusRecord(sandbox, depositIntentOf(sandbox, person.id, idOf(c))));
    });
  });
}

function addLevers(sandbox: Sandbox): void {
  addLever(sandbox, {
    path: '/deposits/:address',
    name: 'Pay into a deposit address',
    about: 'Sends money to an address that the app gave out; twelve seconds later it has arrived.',
    fields: {
      address: field.text('Address', { options: () => addressOptions(sandbox) }),
      amount: field.optional(field.amount('Amount')),
    },
    run({ address, amount = '25' }) {
      // A payment to an address that payInto does not accept ends as a 404 and not as a message of
      // success.
      if (!payInto(sandbox, address, amount)) throw new Refusal(404, 'NOT_FOUND', 'Unknown address');
      return { message: `${amount} arrived at ${address}.` };
    },
  });
  addLever(sandbox, {
    path: '/deposit-mishaps',
    name: 'Let deposits go wrong',
    about:
      'New payments fail or never arrive, or are noticed late or without their sender; or the answers about an address are false.',
    fields: { mishap: field.oneOf('Mishap', DEPOSIT_MISHAPS) },
    run({ mishap }) {
      steerDeposits(sandbox, mishap);
      return { message: `Deposits now meet with this: ${mishap}.` };
    },
  });
  addLever(sandbox, {
    path: '/deposit-mishaps',
    method: 'DELETE',
    name: 'Let deposits go well again',
    about: 'What had been paid in unnoticed is noticed now.',
    fields: {},
    run() {
      // Called without a mishap, steerDeposits ends the current one.
      steerDeposits(sandbox);
      return { message: 'Deposits go well again.' };
    },
  });
}

function addressOptions(sandbox: Sandbox): Option[] {
  const options = [...deposits(sandbox).intents.values()].map(({ depositAddress, ownerId, route }) => ({
    value: depositAddress,
    label: `${route.symbol} on ${route.networkName}: ${depositAddress}`,
    group: personById(sandbox, ownerId)?.email,
  }));
  // Intents can share an address, so options are made unique by it. The later intent's label wins,
  // in the place of the first.
  return [...new Map(options.map((option) => [option.value, option])).values()];
}

function createIntent(sandbox: Sandbox, ownerId: string, body: Json): Intent {
  const networkKey = needText(body, 'networkKey');
  // All four values must match, as one network can carry several assets and one asset can go to
  // several destinations.
  const route = DEPOSIT_ROUTES.find(
    (one) =>
      one.networkKey === networkKey &&
      one.destination === body.destination &&
      one.kind === body.assetKind &&
      one.symbol === body.assetSymbol,
  );
  // The chain defaults to the route's own, so leaving it out passes the check below. A chain that
  // is given must be strictly equal, type included.
  const { purpose = 'onchain_transfer', originChainId = route?.chainId } = body;
  const isPurchase = purpose === 'fiat_checkout';
  if (!route || originChainId !== route.chainId || (isPurchase && !route.token)) {
    throw new Refusal(422, 'ROUTE_NOT_AVAILABLE', 'This asset cannot be added over this network.');
  }
  // This runs before anything is stored, so a refused amount leaves no intent behind.
  const amount = announcedAmount(sandbox, route, body);
  // One address for each person and network: old intents keep receiving. One for an exact amount serves one payment.
  const routeId = stableId(
    'deposit route',
    ownerId,
    route.destination,
    networkKey,
    route.requiresAmount ? String(deposits(sandbox).intents.size) : '',
  );
  // The id takes in the number of intents so far, which is why it must be computed before the
  // intent is added to the map: the next one then sees a higher number.
  const intent: Intent = {
    id: stableId('deposit', ownerId, deposits(sandbox).intents.size),
    ownerId,
    route,
    purpose: String(purpose),
    ...(amount !== undefined && { amount }),
    routeId,
    depositAddress: depositAddressOf(sandbox, ownerId, route, routeId),
    createdAt: sandbox.now(),
  };
  deposits(sandbox).intents.set(intent.id, intent);
  const owner = personById(sandbox, ownerId)?.email;
  const example = amount === undefined ? '25' : formatUnits(amount, route.decimals);
  sandbox.tell(
    `${owner} can be sent ${route.symbol} on ${route.networkName}: POST /sandbox/deposits/${intent.depositAddress} {"amount": "${example}"}`,
  );
  return intent;
}

function announcedAmount(sandbox: Sandbox, route: DepositRoute, body: Json): bigint | undefined {
  const { amountFormatted } = body;
  if (amountFormatted === undefined && !route.requiresAmount) return undefined;
  // A required amount that is missing becomes the text "undefined", which fails the pattern and is
  // refused like any other malformed amount.
  const amount = String(amountFormatted);
  const fraction = /^\d+(?:\.(\d+))?$/.exec(amount);
  // The pattern lets through plain digits with an optional fraction, not "1e3", "-1" or ".5". With
  // 6 decimals, "1.1234567" is refused, because its seventh digit cannot be expressed in the
  // token's smallest unit. "0.00" fails the last test.
  if (!fraction || (fraction[1] ?? '').length > route.decimals || !(Number(amount) > 0)) {
    throw new Refusal(400, 'INVALID_AMOUNT', `Enter the exact amount of ${route.symbol} to send.`);
  }
  // The minimum is in dollars, so the amount is priced first: 2 tokens at $1.50 are $3, too little
  // for a minimum of "5". A route without a minimum skips the check.
  const dollars = Number(amount) * tokenPrice(route, sandbox.now());
  if (route.minAmountUsd && dollars < Number(route.minAmountUsd)) {
    throw new Refusal(422, 'AMOUNT_TOO_LOW', `The smallest deposit is $${route.minAmountUsd}.`);
  }
  // Converts from the text and not from the number used for pricing, so no digits are lost to
  // floating point. "1.5" with 6 decimals gives 1500000n.
  return parseUnits(amount, route.decimals);
}

function depositAddressOf(sandbox: Sandbox, ownerId: string, route: DepositRoute, routeId: string): string {
  // An indirect route gets an address made from its routeId, which ties the address to the same
  // key that joins transfers to intents.
  if (!isDirect(route)) return receivingAddress(route.addressFamily, routeId);
  const { venue, evm, solana } = addressesOf(sandbox, ownerId);
  // The destination is checked before the address family, so a direct Polymarket deposit goes to
  // the venue account on whichever network it is sent.
  if (route.destination === 'polymarket') return venue;
  return route.addressFamily === 'svm' ? solana : evm;
}
