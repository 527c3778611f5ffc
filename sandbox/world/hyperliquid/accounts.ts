import { defineState, type Sandbox } from '../../sandbox.ts';
import { accountsOf, ownerOfAddress } from '../chains/accounts.ts';
import { units } from './amounts.ts';
import type { Dex, Market, PerpMarket } from './markets.ts';

/** Where an account keeps USDC: in spot, or as margin on one of the dexes. */
export type Ledger = 'spot' | Dex;

export type Abstraction = 'default' | 'disabled' | 'dexAbstraction' | 'unifiedAccount' | 'portfolioMargin';

/** A key that may trade for an account, and cannot move money out of it. */
export interface Agent {
  address: string;
  name: string;
  validUntil: number | null;
}

/** An amount of a token or a perp (below zero when short), and what it was entered at in all. */
export interface Holding {
  size: bigint;
  cost: bigint;
}

type TimeInForce = 'Gtc' | 'Ioc' | 'Alo' | 'FrontendMarket';

export interface OrderTerms {
  market: Market;
  isBuy: boolean;
  price: bigint;
  size: bigint;
  reduceOnly?: boolean;
  tif: TimeInForce;
  /** The order sleeps until the mark reaches this price. */
  trigger?: { price: bigint; isMarket: boolean; kind: 'tp' | 'sl' };
  cloid?: string;
  /** The fee is in tenths of a basis point. */
  builder?: { address: string; fee: number };
}

export interface Order extends OrderTerms {
  oid: number;
  /** The size that is not filled. */
  left: bigint;
  status: 'open' | 'filled' | 'canceled' | 'reduceOnlyCanceled' | 'marginCanceled' | 'outcomeSettledCanceled';
  placedAt: number;
  statusAt: number;
  filledAt?: number;
}

export interface Fill {
  tid: number;
  oid: number;
  /** Shared by all fills of one match. */
  hash: string;
  cloid?: string;
  market: Market;
  isBuy: boolean;
  price: bigint;
  size: bigint;
  startPosition: bigint;
  direction: string;
  closedPnl: bigint;
  builderFee: bigint;
  /** True when the order took from the book, false when it had rested. */
  crossed: boolean;
  at: number;
}

/** USDC that went to another account, which lists it, too, or to the other place of the same. Only some kinds tell their nonce. */
export interface Payment {
  type: 'send' | 'internalTransfer' | 'accountClassTransfer';
  user: string;
  destination: string;
  /** Of what stays in the account. */
  toPerp?: boolean | undefined;
  amount: string;
  nonce: number;
  at: number;
}

/** Addresses are in lower case throughout; lists are oldest first. */
export interface Account {
  address: string;
  /** Until money has arrived once, the account can do nothing. */
  isFunded: boolean;
  /** The exchange takes a dollar beside its next payment to somebody else, as it does where its own bridge was used. */
  owesDollar: boolean;
  usdc: Record<Ledger, bigint>;
  /** Spot tokens and outcome shares ("+3010") by name. */
  tokens: Map<string, Holding>;
  positions: Map<PerpMarket, Holding>;
  leverages: Map<PerpMarket, { value: number; isCross: boolean }>;
  orders: Order[];
  fills: Fill[];
  payments: Payment[];
  agents: Agent[];
  /** The highest fee allowed to each builder, in tenths of a basis point. */
  builderFees: Map<string, number>;
  /** From then on it tells of them. */
  feesToldFrom: number;
  abstraction: Abstraction;
  dexAbstraction: boolean | null;
  referrer: string | null;
}

/** The app as a builder: who gets its fee, what it charges and what it asks people to allow. */
export const BUILDER = {
  address: '0x00000000000000000000000000000000000b1d01',
  fee: 30,
  maxFeeRate: '0.05%',
};

const STARTING_USDC = units('40');

/** Something the exchange will not do; the message is its answer. */
export class ExchangeRefusal extends Error {}

const state = defineState(() => ({
  accounts: new Map<string, Account>(),
  /** Addresses that have had their starting money. */
  served: new Set<string>(),
  lastId: 50_000_000,
}));

/** Every address has an account. That of a person's wallet starts with some money in spot. */
export function accountAt(sandbox: Sandbox, anyCase: string): Account {
  const { accounts, served } = state(sandbox);
  const address = anyCase.toLowerCase();
  const account = accounts.get(address) ?? newAccount(address);
  accounts.set(address, account);
  if (!served.has(address) && isWalletOfPerson(sandbox, address)) {
    served.add(address);
    deposit(account, 'spot', STARTING_USDC);
  }
  return account;
}

export const accountOfPerson = (sandbox: Sandbox, personId: string): Account =>
  accountAt(sandbox, accountsOf(sandbox, personId).evm);

export const allAccounts = (sandbox: Sandbox): Account[] => [...state(sandbox).accounts.values()];

export const ownerOfAgent = (sandbox: Sandbox, agent: string): Account | undefined =>
  allAccounts(sandbox).find(({ agents }) => agents.some(({ address }) => address === agent));

export const isValidAgent = (sandbox: Sandbox, { validUntil }: Agent): boolean =>
  validUntil === null || validUntil > sandbox.now();

export const isUnified = ({ abstraction }: Account): boolean =>
  abstraction === 'unifiedAccount' || abstraction === 'portfolioMargin';

export const openOrdersOf = ({ orders }: Account): Order[] =>
  orders.filter(({ status }) => status === 'open');

export function deposit(account: Account, ledger: Ledger, amount: bigint): void {
  account.usdc[ledger] += amount;
  account.isFunded = true;
}

/** A number for an order or a fill. */
export const nextId = (sandbox: Sandbox): number => ++state(sandbox).lastId;

function isWalletOfPerson(sandbox: Sandbox, address: string): boolean {
  const personId = ownerOfAddress(sandbox, address);
  return personId !== undefined && accountsOf(sandbox, personId).evm.toLowerCase() === address;
}

const newAccount = (address: string): Account => ({
  address,
  isFunded: false,
  owesDollar: false,
  usdc: { spot: 0n, '': 0n, xyz: 0n },
  tokens: new Map(),
  positions: new Map(),
  leverages: new Map(),
  orders: [],
  fills: [],
  payments: [],
  agents: [],
  builderFees: new Map(),
  feesToldFrom: 0,
  abstraction: 'default',
  dexAbstraction: null,
  referrer: null,
});
