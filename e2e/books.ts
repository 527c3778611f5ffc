import { parseUnits } from 'viem';
import type { Sandbox } from '../sandbox/sandbox.ts';
import { bonuses } from '../sandbox/services/account/bonuses.ts';
import { bridgeRequests } from '../sandbox/services/chains/bridgeRequests.ts';
import { purchasesOf } from '../sandbox/services/predictions/purchases/purchases.ts';
import type { FundedPerson } from '../sandbox/testing/readyPerson.ts';
import { keyAccount } from '../sandbox/world/chains/evm/keyAccounts.ts';
import { balanceOf } from '../sandbox/world/chains/ledger.ts';
import { CHAIN_TOKENS, tokenBySymbol } from '../sandbox/world/chains/tokens.ts';
import { accountOfPerson } from '../sandbox/world/hyperliquid/accounts.ts';
import { DECIMALS, fromMicro, ONE, sum, units, valueAt } from '../sandbox/world/hyperliquid/amounts.ts';
import { rampOrdersOf } from '../sandbox/world/ramp/rampOrders.ts';
import { receivedOf, salesOf } from '../sandbox/world/ramp/rampSales.ts';
import { combosOf } from '../sandbox/world/venue/heldCombos.ts';
import { toCash, venueAccountOf } from '../sandbox/world/venue/venueAccount.ts';

/**
 * A person's books. The sandbox keeps balances and records of what happened apart, each with the service that needs
 * them, so the two can disagree. All is in hundred-millionths of a dollar, in which both are exact.
 */

const SPONSOR = keyAccount('sponsorship fees').address;
const DOLLARS = ['USDC', 'USDC.e', 'USDT', 'USDG', 'pUSD'];

/** All dollars that somebody has, on every chain and on the exchange. */
export function balanceIn(sandbox: Sandbox, { id, evm, solana, venue }: FundedPerson): bigint {
  const held = CHAIN_TOKENS.filter(({ symbol }) => DOLLARS.includes(symbol)).flatMap(
    ({ chain, asset, decimals }) =>
      [evm, solana, venue].map(
        (owner) => (balanceOf(sandbox, chain, owner, asset) * ONE) / 10n ** BigInt(decimals),
      ),
  );
  return sum([...held, ...Object.values(accountOfPerson(sandbox, id).usdc)]);
}

/** The venue takes it only of what was bought. */
function venueFeeOf({ offer: { terms }, result }: ReturnType<typeof purchasesOf>[number]): bigint {
  const [fee, bought, wanted] = [
    terms.estimatedVenueFeeUsd,
    result?.filledNotionalUsd,
    terms.requestedNotionalUsd,
  ].map((dollars) => parseUnits(dollars ?? '0', 6)) as [bigint, bigint, bigint];
  return fromMicro((fee * bought) / wanted);
}

/** Every payment by its kind: below zero what somebody has paid, above it what they got. */
export function paymentsOf(sandbox: Sandbox, person: FundedPerson) {
  const { id } = person;
  const venue = venueAccountOf(sandbox, id);
  const filled = (side: 'BUY' | 'SELL') =>
    venue.orders
      .filter((order) => order.side === side && order.filled > 0)
      .map(({ notional = 0 }) => fromMicro(toCash(side === 'BUY' ? -notional : notional)));
  const combos = combosOf(sandbox, id).flatMap(({ entries }) => entries);
  const purchases = purchasesOf(sandbox, id).filter(({ result }) => Number(result?.filledShares) > 0);
  const sponsored = purchases.filter(({ offer }) => offer.terms.sponsorship);
  const sent = [...bridgeRequests(sandbox).values()].filter(
    ({ personId, arrivedAt, end }) => personId === id && arrivedAt !== undefined && end !== 'refund',
  );
  return {
    card: rampOrdersOf(sandbox, id)
      .filter(({ status }) => status === 'completed')
      .map(({ quote }) => parseUnits(quote.cryptoAmount, DECIMALS)),
    bonus: bonuses(sandbox, person)
      .filter(({ status }) => status === 'claimed')
      .map(({ amount }) => units(amount)),
    firstPrediction: sponsored.map(({ result }) => units(result?.filledNotionalUsd ?? '0')),
    bought: filled('BUY'),
    sold: filled('SELL'),
    collected: venue.fills
      .filter(({ side }) => side === 'REDEEM')
      .map(({ shares, price }) => fromMicro(toCash(shares * price))),
    onHyperliquid: [...Map.groupBy(accountOfPerson(sandbox, id).fills, ({ oid }) => oid).values()].map(
      (fills) =>
        sum(
          fills.map(
            ({ isBuy, price, size, builderFee }) => valueAt(price, size) * (isBuy ? -1n : 1n) - builderFee,
          ),
        ),
    ),
    combo: combos.map(({ kind, dollars }) => fromMicro(kind === 'BUY' ? -dollars : dollars)),
    fees: purchases
      .filter((purchase) => !sponsored.includes(purchase))
      .map((purchase) => -venueFeeOf(purchase) - units(purchase.offer.terms.funding?.explicitFeesUsd ?? '0')),
    sent: sent.map(({ amount, from }) => -(amount * ONE) / 10n ** BigInt(from.decimals)),
    // The network takes its fee from each transfer out of a wallet. Nobody else has paid it any.
    sponsor: [-fromMicro(balanceOf(sandbox, 'base', SPONSOR, tokenBySymbol('base', 'USDC').asset))],
    cashedOut: salesOf(sandbox, id).map((sale) => -fromMicro(receivedOf(sandbox, sale))),
  };
}
