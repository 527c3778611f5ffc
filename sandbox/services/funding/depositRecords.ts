/*
 * Builds the JSON answers about deposits from the table of routes, the intents that gave out an
 * address, and the transfers that paid into one. An intent and its transfers are joined by
 * routeId, and a receipt is the intent's record with the payment's own values laid over it. The
 * list and the status answer both rest on these two shapes. Where the current mishap changes an
 * answer, it does so on the finished record, so the stored intents and transfers stay as they
 * were.
 */
import { formatUnits } from 'viem';
import type { Json } from '../../api.ts';
import type { Sandbox } from '../../sandbox.ts';
import { withGaps } from '../../world/gaps.ts';
import {
  type DepositMishap,
  deposits,
  endOf,
  type Intent,
  stageOf,
  type Transfer,
  unnoticedAt,
} from '../../world/money/depositIntents.ts';
import { DEPOSIT_ROUTES, type DepositRoute, receivingAddress } from '../../world/money/depositRoutes.ts';
import { addressesOf } from '../../world/money/holdings.ts';

/** Deposits as the app reads them. */

const ZERO_ADDRESS = `0x${'0'.repeat(40)}`;
const iso = (at: number) => new Date(at).toISOString();

const networkRecord = (route: DepositRoute) =>
  withGaps(
    {
      key: route.networkKey,
      name: route.networkName,
      chainId: route.chainId,
      provider: route.provider,
      addressFamily: route.addressFamily,
      decimals: route.decimals,
      tokenContract: route.tokenContract,
      requiresAmount: route.requiresAmount,
      minAmountUsd: route.minAmountUsd,
      maxAmountUsd: route.maxAmountUsd,
    },
    `${route.destination}/${route.symbol}/${route.networkKey}`,
    { minAmountUsd: undefined, maxAmountUsd: undefined },
  );

/**
 * Gathers the routes of one asset under one option: destination "polymarket" and symbol "USDC"
 * give the id "polymarket-usdc", with a network entry for each route in the group.
 */
export function depositOptionRecords(): Json[] {
  const idOf = ({ destination, symbol }: DepositRoute) => `${destination}-${symbol.toLowerCase()}`;
  return [...Map.groupBy(DEPOSIT_ROUTES, idOf)].map(([id, routes]) => {
    // A group holds at least one route, so the cast holds. The shared fields come from the first
    // route; a different name or logo on a later one does not show.
    const [{ destination, kind, symbol, name, logoURI: logoUri }] = routes as [DepositRoute];
    const option = { id, destination, kind, symbol, name, logoUri, networks: routes.map(networkRecord) };
    return withGaps(option, id, { logoUri: undefined });
  });
}

/**
 * Matches by routeId and not by intent id, because several intents of one person can share a route
 * and its address.
 */
const transfersOf = (sandbox: Sandbox, { routeId }: Intent) =>
  deposits(sandbox).transfers.filter((transfer) => transfer.routeId === routeId);

export function intentRecord(sandbox: Sandbox, intent: Intent): Json {
  const { route, ownerId, createdAt, amount } = intent;
  // Payments from before this intent do not count for it. With intents created at 1000 and 5000 on
  // one route and a transfer at 3000, the first shows that transfer's stage and the second stays
  // "waiting".
  const arrived = transfersOf(sandbox, intent).findLast(({ arrivedAt }) => arrivedAt >= createdAt);
  const accounts = addressesOf(sandbox, ownerId);
  const wallet = route.addressFamily === 'svm' ? accounts.solana : accounts.evm;
  return {
    id: intent.id,
    userId: ownerId,
    destination: route.destination,
    assetKind: route.kind,
    assetSymbol: route.symbol,
    assetName: route.name,
    purpose: intent.purpose,
    provider: route.provider,
    routeId: intent.routeId,
    originChainId: route.chainId,
    originNetworkName: route.networkName,
    originAddressFamily: route.addressFamily,
    originCurrency: route.tokenContract ?? ZERO_ADDRESS,
    originTokenContract: route.tokenContract,
    originDecimals: route.decimals,
    depositAddress: intent.depositAddress,
    destinationAddress: route.destination === 'polymarket' ? accounts.venue : wallet,
    ...amountFields(route, amount),
    status: arrived ? stageOf(sandbox, arrived) : 'waiting',
    warnings: [`Send only ${route.symbol} on ${route.networkName} to this address.`],
    recordKind: 'address',
    createdAt: iso(createdAt),
    updatedAt: iso(arrived?.arrivedAt ?? createdAt),
  };
}

/**
 * Without an amount this yields false, which adds nothing when spread. The check is against
 * undefined, so 0n still gives both fields. With 6 decimals, 25000000n becomes "25000000" and
 * "25".
 */
const amountFields = ({ decimals }: DepositRoute, amount?: bigint) =>
  amount !== undefined && { amount: String(amount), amountFormatted: formatUnits(amount, decimals) };

function receiptRecord(sandbox: Sandbox, intent: Intent, transfer: Transfer): Json {
  const status = stageOf(sandbox, transfer);
  const { arrivedAt, amount } = transfer;
  // The order matters: the intent's record comes first, so that the transfer's id, amount, status
  // and times replace the intent's. The amount is what was paid, even where another had been
  // announced.
  const receipt: Json = {
    ...intentRecord(sandbox, intent),
    id: transfer.id,
    recordKind: 'transfer',
    ...amountFields(intent.route, amount),
    status,
    createdAt: iso(arrivedAt),
    updatedAt: iso(sandbox.now()),
    ...(intent.route.provider === 'polymarket-bridge' && {
      childRefs: { bridge: { createdTimeMs: arrivedAt } },
    }),
    ...(status === 'completed' && { completedAt: iso(endOf(transfer)) }),
    ...(status === 'failed' && { failedAt: iso(endOf(transfer)) }),
  };
  return withGaps(receipt, transfer.id, { amountFormatted: undefined, completedAt: undefined });
}

/** A person's deposits, newest first: what has arrived, and the addresses that were given out. */
export function listRecords(sandbox: Sandbox, ownerId: string, accepts: (route: DepositRoute) => boolean) {
  const { intents, transfers } = deposits(sandbox);
  const mine = [...intents.values()].filter((one) => one.ownerId === ownerId && accepts(one.route));
  const receipts = transfers.flatMap((transfer) => {
    // Takes the first matching intent, so a payment gives one receipt even when several intents
    // share its route. A payment whose route belongs to somebody else, or was not accepted, gives
    // none.
    const intent = mine.find(({ routeId }) => routeId === transfer.routeId);
    return intent ? [{ at: transfer.arrivedAt, record: receiptRecord(sandbox, intent, transfer) }] : [];
  });
  const addresses = mine.map((intent) => ({ at: intent.createdAt, record: intentRecord(sandbox, intent) }));
  // Of one moment, what was recorded last comes first.
  return [...addresses, ...receipts]
    .reverse()
    .sort((a, b) => b.at - a.at)
    .map(({ record }) => record);
}

export function statusRecord(sandbox: Sandbox, intent: Intent): Json {
  const { mishap } = deposits(sandbox);
  const now = sandbox.now();
  // The "changed-address" mishap is not in the table of falsified; it is applied below, so it
  // shows in this answer alone, on the intent and its transfers alike.
  const record = falsified(sandbox, intent, intentRecord(sandbox, intent));
  const depositAddress =
    mishap === 'changed-address'
      ? receivingAddress(intent.route.addressFamily, `changed ${intent.routeId}`)
      : record.depositAddress;
  // A delayed watcher claims its last check was five minutes ago (300,000 ms); otherwise the check
  // is as recent as the request.
  const isLate = mishap === 'delayed';
  return {
    intent: { ...record, depositAddress },
    status: record.status,
    route: {
      id: intent.routeId,
      monitoring: isLate ? 'delayed' : 'watching',
      lastCheckedAt: iso(isLate ? now - 300_000 : now),
      nextCheckAt: iso(now + 15_000),
      unattributedCount: mishap === 'unattributed' && unnoticedAt(sandbox, intent) > 0n ? 1 : 0,
    },
    transfers: transfersOf(sandbox, intent).map((transfer) => ({
      ...falsified(sandbox, intent, receiptRecord(sandbox, intent, transfer)),
      depositAddress,
    })),
  };
}

/** The record as it is answered while a mishap falsifies intents. */
export function falsified(sandbox: Sandbox, { route }: Intent, record: Json): Json {
  const stranger = receivingAddress(route.addressFamily, 'stranger');
  // Each entry overrides just the fields that its mishap makes false. The malformed address gets a
  // leading zero, so "0xab" turns into "00xab".
  const changes: Partial<Record<DepositMishap, Json>> = {
    'other-person': { userId: 'somebody-else' },
    'other-network': { originChainId: '1', originNetworkName: 'Ethereum' },
    'other-destination': { destinationAddress: stranger },
    'malformed-address': { depositAddress: `0${record.depositAddress}` },
  };
  const { mishap } = deposits(sandbox);
  // Without a mishap, or with one that has no entry above, such as "delayed", the spread adds
  // nothing and an equal copy is returned.
  return { ...record, ...(mishap && changes[mishap]) };
}
