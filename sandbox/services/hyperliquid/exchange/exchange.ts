import type { Json } from '../../../api.ts';
import type { Sandbox } from '../../../sandbox.ts';
import { ownerOfAddress } from '../../../world/chains/accounts.ts';
import {
  type Account,
  accountAt,
  ExchangeRefusal,
  isUnified,
  type Ledger,
  type OrderTerms,
  type Payment,
} from '../../../world/hyperliquid/accounts.ts';
import { ONE, text, units } from '../../../world/hyperliquid/amounts.ts';
import { leverageOf } from '../../../world/hyperliquid/balances.ts';
import { type Market, marketByAsset, USDC_TOKEN } from '../../../world/hyperliquid/markets.ts';
import {
  catchUp,
  closeOrder,
  costOf,
  findOrder,
  placeOrder,
  replaceOrder,
  sizeOf,
} from '../../../world/hyperliquid/orders.ts';
import {
  approveAgent,
  approveBuilderFee,
  moveUsdc,
  setAbstraction,
} from '../../../world/hyperliquid/ownerActions.ts';
import type { Network } from '../../../world/hyperliquid/signing.ts';
import { noteAction, refusalOf, type SeenAction } from '../../../world/hyperliquid/traffic.ts';
import { hasHabit } from '../../../world/money/habits.ts';
import { recordDeed } from '../../../world/season/missions.ts';
import {
  type Envelope,
  isOwnerAction,
  type OwnerAction,
  type TradingAction,
  type WireOrder,
} from './actions.ts';
import { admit, recoverSender } from './admission.ts';

/** Carries out one signed action. A refusal is an answer like any other. */
export function answerAction(sandbox: Sandbox, envelope: Envelope, network: Network): Json {
  const { action, nonce } = envelope;
  const signer = recoverSender(envelope, network);
  const seen: SeenAction = { type: action.type, action, nonce, network, signer };
  noteAction(sandbox, seen);
  try {
    if (!signer) throw new ExchangeRefusal('Unable to recover signer.');
    const account = catchUp(sandbox, admit(sandbox, envelope, network, signer));
    seen.owner = account.address;
    const refusal = refusalOf(sandbox, 'action', action.type);
    if (refusal) throw new ExchangeRefusal(refusal);
    const statuses = isOwnerAction(action)
      ? manage(sandbox, account, action)
      : trade(sandbox, account, action);
    return {
      status: 'ok',
      response: statuses ? { type: action.type, data: { statuses } } : { type: 'default' },
    };
  } catch (error) {
    if (!(error instanceof ExchangeRefusal)) throw error;
    seen.refusal = error.message;
    return { status: 'err', response: error.message };
  }
}

function manage(sandbox: Sandbox, account: Account, action: OwnerAction): undefined {
  if ('user' in action && action.user !== account.address) {
    throw new ExchangeRefusal('The signer is not this user.');
  }
  const send = (amount: string, ledger: Ledger, to: string, toLedger: Ledger) =>
    moveUsdc(
      sandbox,
      units(amount),
      { account, ledger },
      { account: accountAt(sandbox, to), ledger: toLedger },
    );
  function notePayment(
    type: Payment['type'],
    { amount, destination = account.address, toPerp }: Partial<Omit<Payment, 'type'>> & { amount: string },
    nonce: number,
  ): void {
    const receiver = accountAt(sandbox, destination);
    const payment = { type, user: account.address, destination: receiver.address, toPerp, amount, nonce };
    for (const { payments } of new Set([account, receiver])) payments.push({ ...payment, at: sandbox.now() });
  }
  switch (action.type) {
    case 'approveAgent':
      approveAgent(sandbox, account, action.agentAddress, action.agentName);
      break;
    case 'approveBuilderFee':
      approveBuilderFee(account, action.builder, action.maxFeeRate);
      if (hasHabit(sandbox, 'lists-fee-approvals-late', account.address)) {
        account.feesToldFrom = sandbox.now() + 2000;
      }
      break;
    case 'userDexAbstraction':
      account.dexAbstraction = action.enabled;
      break;
    case 'userSetAbstraction':
      setAbstraction(account, action.abstraction);
      break;
    case 'usdClassTransfer':
      needStandardAccount(account);
      send(action.amount, action.toPerp ? 'spot' : '', account.address, action.toPerp ? '' : 'spot');
      notePayment('accountClassTransfer', action, action.nonce);
      break;
    case 'usdSend':
      needStandardAccount(account);
      send(action.amount, '', action.destination, '');
      notePayment('internalTransfer', action, action.time);
      break;
    case 'sendAsset':
      if (action.token !== USDC_TOKEN) throw new ExchangeRefusal('Invalid token.');
      if (isUnified(account) && action.sourceDex !== 'spot') {
        throw new ExchangeRefusal('Unified account only supports sending assets through spot.');
      }
      send(action.amount, action.sourceDex, action.destination, action.destinationDex);
      notePayment('send', action, action.nonce);
      break;
  }
}

function needStandardAccount(account: Account): void {
  if (isUnified(account)) throw new ExchangeRefusal('Action disabled when unified account is active.');
}

const ABSTRACTIONS = { i: 'disabled', u: 'unifiedAccount', p: 'portfolioMargin' } as const;

/** Orders and cancels come in batches, and are answered one by one. */
function trade(sandbox: Sandbox, account: Account, action: TradingAction): unknown[] | undefined {
  switch (action.type) {
    case 'order': {
      const builder = action.builder && { address: action.builder.b, fee: action.builder.f };
      if (builder && builder.fee > (account.builderFees.get(builder.address) ?? 0)) {
        throw new ExchangeRefusal('Builder fee has not been approved.');
      }
      const batch = action.orders.map((order) => ({
        ...termsOf(sandbox, order),
        ...(builder && { builder }),
      }));
      return batch.map((terms) => statusOf(sandbox, account, terms));
    }
    case 'cancel':
      return action.cancels.map(({ a, o }) => {
        const order = findOrder(account, o);
        if (order?.status !== 'open' || order.market.asset !== a) {
          return { error: `Order was never placed, already canceled, or filled. asset=${a}` };
        }
        closeOrder(sandbox, order, 'canceled');
        return 'success';
      });
    case 'modify': {
      const old = findOrder(account, action.oid);
      if (old?.status !== 'open' || old.market.asset !== action.order.a) {
        throw new ExchangeRefusal('Cannot modify canceled or filled order.');
      }
      replaceOrder(sandbox, account, old, termsOf(sandbox, action.order));
      return undefined;
    }
    case 'updateLeverage': {
      const { asset, isCross, leverage } = action;
      const market = needMarket(sandbox, asset);
      if (market.kind !== 'perp' || leverage < 1 || leverage > market.maxLeverage) {
        throw new ExchangeRefusal('Invalid leverage value.');
      }
      if (account.positions.has(market) && leverageOf(account, market).isCross !== isCross) {
        throw new ExchangeRefusal('Cannot switch leverage type with open position.');
      }
      account.leverages.set(market, { value: leverage, isCross });
      return undefined;
    }
    case 'setReferrer':
      if (account.referrer) throw new ExchangeRefusal('Referrer already set.');
      account.referrer = action.code;
      return undefined;
    case 'agentSetAbstraction':
      setAbstraction(account, ABSTRACTIONS[action.abstraction]);
      return undefined;
  }
}

function needMarket(sandbox: Sandbox, asset: number): Market {
  const market = marketByAsset(sandbox, asset);
  if (!market) throw new ExchangeRefusal(`Invalid asset ${asset}.`);
  return market;
}

function termsOf(sandbox: Sandbox, { a, b, p, s, r, t, c }: WireOrder): OrderTerms {
  return {
    market: needMarket(sandbox, a),
    isBuy: b,
    price: units(p),
    size: units(s),
    reduceOnly: r,
    tif: 'limit' in t ? t.limit.tif : 'Gtc',
    ...('trigger' in t && {
      trigger: { price: units(t.trigger.triggerPx), isMarket: t.trigger.isMarket, kind: t.trigger.tpsl },
    }),
    ...(c && { cloid: c }),
  };
}

function statusOf(sandbox: Sandbox, account: Account, terms: OrderTerms): Json {
  try {
    const { order, fills } = placeOrder(sandbox, account, terms);
    const { oid, cloid } = order;
    if (order.status === 'open') return { resting: { oid, cloid } };
    const size = sizeOf(fills);
    const personId = terms.market.kind === 'outcome' && ownerOfAddress(sandbox, account.address);
    if (personId) recordDeed(sandbox, personId, 'hip4_trade', Number(text(costOf(fills))));
    return { filled: { totalSz: text(size), avgPx: text((costOf(fills) * ONE) / size), oid, cloid } };
  } catch (error) {
    if (!(error instanceof ExchangeRefusal)) throw error;
    return { error: error.message };
  }
}
