import { digest, Refusal } from '../../api.ts';
import { defineState, type Sandbox } from '../../sandbox.ts';
import { ownerOfAddress } from '../../world/chains/accounts.ts';
import { hasUndone } from '../../world/chains/evm/chain.ts';
import { isEvmChainName, NETWORKS } from '../../world/chains/evm/networks.ts';
import { balanceOf, mint } from '../../world/chains/ledger.ts';
import type { ChainToken } from '../../world/chains/tokens.ts';
import { accountAt, deposit } from '../../world/hyperliquid/accounts.ts';
import { gather } from '../../world/hyperliquid/balances.ts';
import { solanaAddress, transactionHash } from '../../world/money/holdings.ts';
import { tellMoney } from '../../world/money/steering.ts';
import { recordDeed } from '../../world/season/missions.ts';
import { type HyperliquidCurrency, ledgerOf, type Withdrawal } from './relayHyperliquid.ts';

/** People hold nothing on Ethereum, and its chain is not simulated: the bridge only delivers there. */
export const ETHEREUM_USDC = {
  chain: 'ethereum',
  asset: '0xa0b86991c6218b36c1d19d4a2e9eb0ce3606eb48',
  symbol: 'USDC',
  name: 'USD Coin',
  decimals: 6,
} as const;

export type Currency = ChainToken | HyperliquidCurrency | typeof ETHEREUM_USDC;

export const BRIDGE_MISHAPS = ['pending', 'fails', 'refunds', 'price-moves'] as const;
type BridgeMishap = (typeof BRIDGE_MISHAPS)[number];

/** One transfer: what has to arrive at its address, and what then goes out on the other chain. */
export interface BridgeRequest extends Withdrawal {
  /** Who asked for it. */
  personId: string;
  from: Currency;
  to: Currency;
  output: bigint;
  recipient: string;
  refundTo: string;
  /** What comes back where it can't be delivered. */
  refund: { currency: Currency; amount: bigint };
  expiresAt: number;
  /** Money from Hyperliquid goes back unless its sender has said which request it is for. */
  isAuthorized: boolean;
  /** When the money arrived on the origin chain; the bridge then delivers within seconds. */
  arrivedAt?: number;
  /** When the bridge has given up, and begun to send the money back. */
  givenUpAt?: number;
  end?: 'success' | 'failure' | 'refund';
  /** The last status that listeners have heard. */
  told?: string;
  /** The origin's where the bridge knows it, then the destination's. */
  txHashes: string[];
}

export const ARRIVAL = 6000;
/** What comes back has failed for a moment, and is then on its way again. */
const FAILURE = 2000;
const RETURN = 2 * FAILURE;

/** Each request has an address of its own to pay into. */
export const depositAddressOf = ({ chain }: Currency, id: string): string =>
  chain === 'solana' ? solanaAddress('relay-deposit', id) : `0x${digest('relay-deposit', id).slice(0, 40)}`;

const state = defineState((sandbox) => {
  const requests = new Map<string, BridgeRequest>();
  sandbox.onTick(500, () => {
    for (const request of requests.values()) settle(sandbox, request);
  });
  return {
    requests,
    /** By person. */
    mishaps: new Map<string, BridgeMishap>(),
    onEthereum: new Map<string, bigint>(),
  };
});

export const bridgeRequests = (sandbox: Sandbox): Map<string, BridgeRequest> => state(sandbox).requests;

/** Whether the price moves before this person can sign a swap. */
export const hasPriceMoved = (sandbox: Sandbox, personId: string): boolean =>
  state(sandbox).mishaps.get(personId) === 'price-moves';

/** What becomes of this person's transfers from now on, those under way included. */
export function steerBridges(sandbox: Sandbox, personId: string, mishap?: BridgeMishap): void {
  if (mishap) state(sandbox).mishaps.set(personId, mishap);
  else state(sandbox).mishaps.delete(personId);
}

export function heldAt(sandbox: Sandbox, { chain, asset }: Currency, address: string): bigint {
  if (chain === 'hyperliquid') {
    const { usdc } = accountAt(sandbox, address);
    return usdc.spot + usdc[''];
  }
  if (chain === 'ethereum') return state(sandbox).onEthereum.get(address.toLowerCase()) ?? 0n;
  return balanceOf(sandbox, chain, address, asset);
}

/** A negative amount takes away. */
function pay(sandbox: Sandbox, currency: Currency, address: string, amount: bigint): void {
  if (currency.chain === 'hyperliquid') {
    const account = accountAt(sandbox, address);
    const ledger = ledgerOf(currency);
    // Whoever paid may have sent it to the other place.
    if (amount < 0n) gather(sandbox, account, ledger, -amount, [ledger === '' ? 'spot' : '']);
    deposit(account, ledger, amount);
    return;
  }
  const { chain, asset } = currency;
  if (chain === 'ethereum') {
    state(sandbox).onEthereum.set(address.toLowerCase(), heldAt(sandbox, currency, address) + amount);
  } else mint(sandbox, chain, address, asset, amount);
}

/** Looks for money that has arrived, and delivers what is due. */
function settle(sandbox: Sandbox, request: BridgeRequest): void {
  const { id, personId, from, to, amount, output, depositAddress, recipient, refundTo, expiresAt } = request;
  if (request.end) return;
  const now = sandbox.now();
  const tell = () => {
    const status = statusOf(request, now);
    if (request.told === status) return;
    request.told = status;
    tellMoney(sandbox, { kind: 'bridge', personId, id, status });
  };
  if (request.arrivedAt === undefined) {
    if (heldAt(sandbox, from, depositAddress) < amount) {
      // What stays on its chain is one transaction to the bridge, which it calls a failure when the network undoes it.
      const isUndone =
        from.chain === to.chain &&
        isEvmChainName(from.chain) &&
        hasUndone(sandbox, NETWORKS[from.chain], depositAddress);
      if (!isUndone) return;
      request.end = 'failure';
      tell();
      return;
    }
    request.arrivedAt = now;
    tell();
  }
  const mishap = state(sandbox).mishaps.get(personId);
  const isHeld = mishap === 'pending' && request.givenUpAt === undefined;
  if (isHeld || now - request.arrivedAt < ARRIVAL) return;
  const isRefused = mishap === 'refunds' || request.arrivedAt > expiresAt || !request.isAuthorized;
  if (isRefused && mishap !== 'fails') request.givenUpAt ??= now;
  const goesBack = request.givenUpAt !== undefined;
  if (request.givenUpAt !== undefined && now - request.givenUpAt < RETURN) {
    tell();
    return;
  }
  pay(sandbox, from, depositAddress, -amount);
  if (mishap === 'fails' && !goesBack) {
    request.end = 'failure';
  } else {
    const { refund } = request;
    const [currency, target, paid] = goesBack
      ? [refund.currency, refundTo, refund.amount]
      : [to, recipient, output];
    pay(sandbox, currency, target, paid);
    request.end = goesBack ? 'refund' : 'success';
    request.txHashes.push(transactionHash(currency.chain, 'bridge', id, request.end));
    const isConverted = !goesBack && ownerOfAddress(sandbox, recipient) === personId;
    if (isConverted) recordDeed(sandbox, personId, 'swap');
  }
  tell();
}

function statusOf({ end, arrivedAt, givenUpAt }: BridgeRequest, now: number): string {
  if (end) return end;
  if (givenUpAt !== undefined && now - givenUpAt < FAILURE) return 'failure';
  return arrivedAt === undefined ? 'waiting' : 'pending';
}

/** The bridge's own record of one transfer. */
export function bridgeStatus(sandbox: Sandbox, id: string) {
  const request = bridgeRequests(sandbox).get(id);
  if (!request) throw new Refusal(404, 'NOT_FOUND', 'This bridge request was not found.');
  settle(sandbox, request);
  return { requestId: id, status: statusOf(request, sandbox.now()), txHashes: request.txHashes };
}
