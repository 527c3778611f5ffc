import { encodeFunctionData, erc20Abi, type Hex, maxUint256, parseAbi } from 'viem';
import { digest } from '../../api.ts';
import type { Sandbox } from '../../sandbox.ts';
import { allowanceFor, setAllowance } from '../chains/evm/erc20.ts';
import { storageOf } from '../chains/ledger.ts';
import { tokenBySymbol } from '../chains/tokens.ts';
import { type Habit, hasHabit } from '../money/habits.ts';
import { VENUE_CONTRACTS } from './contracts.ts';
import type { VenueCall } from './safeTransactions.ts';

/** What wallets on the venue have to approve before they can trade. The chain knows what they have approved. */

interface Approval {
  /** The token that somebody may take, or the contract that holds the shares. */
  at: Hex;
  spender: Hex;
}

const CASH = tokenBySymbol('polygon', 'pUSD');
const {
  exchange,
  negRiskExchange,
  adapter,
  negRiskAdapter,
  router,
  exchangeV3,
  perpsDeposit,
  autoRedeemer,
  binaryModule,
  negRiskModule,
  conditionalTokens,
  positionManager,
} = VENUE_CONTRACTS;

const allow = (at: string, spenders: readonly Hex[]): Approval[] =>
  spenders.map((spender) => ({ at: at as Hex, spender }));

/** These two came last: some backends don't ask for them yet. */
const LATEST: readonly Hex[] = [binaryModule, negRiskModule];

/** In the venue's order. */
const WANTED: readonly Approval[] = [
  ...allow(CASH.asset, [
    exchange,
    negRiskExchange,
    adapter,
    negRiskAdapter,
    router,
    exchangeV3,
    perpsDeposit,
  ]),
  ...allow(conditionalTokens, [exchange, negRiskExchange, adapter, negRiskAdapter, autoRedeemer, ...LATEST]),
  ...allow(positionManager, [router, exchangeV3, autoRedeemer]),
];

/** The venue adds contracts every few months. No build knows this one. */
export const NEW_CONTRACT: Hex = `0x${digest('the venue’s newest contract').slice(0, 40)}`;

const ABI = parseAbi(['function setApprovalForAll(address operator, bool approved)']);

function callOf({ at, spender }: Approval): VenueCall {
  const data =
    at === CASH.asset
      ? encodeFunctionData({ abi: erc20Abi, functionName: 'approve', args: [spender, maxUint256] })
      : encodeFunctionData({ abi: ABI, functionName: 'setApprovalForAll', args: [spender, true] });
  return { target: at, value: '0', data };
}

/** All that a new wallet approves, in one batch. */
export const APPROVALS: readonly VenueCall[] = WANTED.map(callOf);

const operatorSlot = (contract: string, owner: string, operator: string) =>
  `polygon/operator/${contract}/${owner}/${operator}`.toLowerCase();

/** Whether somebody may move all the shares that an owner has in this contract. */
export const isOperator = (sandbox: Sandbox, contract: string, owner: string, operator: string): boolean =>
  storageOf(sandbox).has(operatorSlot(contract, owner, operator));

export function setOperator(
  sandbox: Sandbox,
  contract: string,
  owner: string,
  { operator, approved }: { operator: string; approved: boolean },
): void {
  const slot = operatorSlot(contract, owner, operator);
  if (approved) storageOf(sandbox).set(slot, '1');
  else storageOf(sandbox).delete(slot);
}

function listWanted(sandbox: Sandbox, wallet: string): readonly Approval[] {
  const has = (habit: Habit) => hasHabit(sandbox, habit, wallet.toLowerCase());
  const wanted = has('asks-for-older-approvals')
    ? WANTED.filter(({ spender }) => !LATEST.includes(spender))
    : WANTED;
  return has('approves-an-unknown-contract') ? [...wanted, ...allow(CASH.asset, [NEW_CONTRACT])] : wanted;
}

const isGranted = (sandbox: Sandbox, wallet: string, { at, spender }: Approval): boolean =>
  at === CASH.asset
    ? allowanceFor(sandbox, CASH, wallet, spender) === maxUint256
    : isOperator(sandbox, at, wallet, spender);

/** What a wallet still has to approve. One that has some of it is asked for the rest. */
export const missingApprovals = (sandbox: Sandbox, wallet: string): VenueCall[] =>
  listWanted(sandbox, wallet)
    .filter((one) => !isGranted(sandbox, wallet, one))
    .map(callOf);

function set(sandbox: Sandbox, wallet: string, { at, spender }: Approval, approved: boolean): void {
  if (at === CASH.asset) setAllowance(sandbox, CASH, wallet, spender, approved ? maxUint256 : 0n);
  else setOperator(sandbox, at, wallet, { operator: spender, approved });
}

/** As if the wallet had approved all that the venue wants, or taken it back. */
export function setApprovals(sandbox: Sandbox, wallet: string, approved: boolean): void {
  for (const one of listWanted(sandbox, wallet)) set(sandbox, wallet, one, approved);
}

/** A wallet of earlier days has approved the two exchanges only. */
export function approveAsBefore(sandbox: Sandbox, wallet: string): void {
  for (const one of WANTED) {
    if ([exchange, negRiskExchange].some((known) => known === one.spender)) set(sandbox, wallet, one, true);
  }
}
