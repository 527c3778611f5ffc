import type { Hex } from 'viem';
import { defineState, type Sandbox } from '../../../sandbox.ts';
import { storageOf } from '../ledger.ts';
import type { EvmChainName, Network } from './networks.ts';

export interface Message {
  from: string;
  to: string;
  value: bigint;
  data: Hex;
}

/** One running call, as a contract sees it. */
export interface Frame extends Message {
  sandbox: Sandbox;
  network: Network;
  spendGas(amount: bigint): void;
  log(topics: readonly Hex[], data: Hex): void;
  /** Calls another contract or account in this one's name; throws what that throws. */
  call(message: Omit<Message, 'from'>): Hex;
}

/** Answers a call with its return data, or throws a `Revert`. Its state belongs into the ledger. */
export type Contract = (frame: Frame) => Hex;

export class Revert extends Error {
  readonly data: Hex;
  constructor(reason: string, data: Hex = '0x') {
    super(reason);
    this.data = data;
  }
}

const deployed = defineState(() => new Map<string, Contract>());

/** Puts a contract at an address of a chain, for as long as the sandbox runs. */
export function deploy(sandbox: Sandbox, chain: EvmChainName, address: string, contract: Contract): void {
  deployed(sandbox).set(`${chain}/${address.toLowerCase()}`, contract);
}

export const deployedAt = (sandbox: Sandbox, chain: EvmChainName, address: string): Contract | undefined =>
  deployed(sandbox).get(`${chain}/${address.toLowerCase()}`);

/** Where accounts of people have been told to run a contract's code as their own. */
const delegationSlot = (chain: EvmChainName, account: string) =>
  `${chain}/delegation/${account.toLowerCase()}`;

export const delegationOf = (sandbox: Sandbox, chain: EvmChainName, account: string): string | undefined =>
  storageOf(sandbox).get(delegationSlot(chain, account));

export const delegate = (sandbox: Sandbox, chain: EvmChainName, account: string, contract: string): void =>
  void storageOf(sandbox).set(delegationSlot(chain, account), contract.toLowerCase());
