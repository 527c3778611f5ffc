import { Refusal } from '../../api.ts';
import { defineState, type Sandbox } from '../../sandbox.ts';
import { isWaiting } from '../chains/evm/chain.ts';
import { NETWORKS } from '../chains/evm/networks.ts';
import { isAmong } from '../forms.ts';
import { hasHabit } from '../money/habits.ts';
import { isRedeeming } from './redemptions.ts';
import { walletNonce } from './venueWallet.ts';

/**
 * The venue's relayer sends what the owners of deposit wallets have signed. It takes one transaction of a wallet at a time,
 * and hears late of a new wallet. The backend passes on what it says.
 */

const HEARD_AFTER_MS = 20_000;

/** When it hears of a wallet, by address in lower case. All others it knows. */
const heardAt = defineState(() => new Map<string, number>());

export function noteNewWallet(sandbox: Sandbox, wallet: string): void {
  const isLate = hasHabit(sandbox, 'new-wallet-known-later', wallet);
  if (isLate) heardAt(sandbox).set(wallet.toLowerCase(), sandbox.now() + HEARD_AFTER_MS);
}

const BUSY_MS = 6000;

/** When a wallet is done with what it was doing as somebody wanted to use it, by address and number. */
const idleAt = defineState(() => new Map<string, number>());

/** As after another payment, or while the venue collects winnings. */
function isBusyAtFirst(sandbox: Sandbox, wallet: string, turn: string): boolean {
  if (!hasHabit(sandbox, 'wallet-busy-at-first', wallet)) return false;
  const at = idleAt(sandbox).get(turn) ?? sandbox.now() + BUSY_MS;
  idleAt(sandbox).set(turn, at);
  return sandbox.now() < at;
}

/** Refuses a transaction while another one of the wallet is under way. */
export function needIdle(sandbox: Sandbox, wallet: string): void {
  const turn = `${wallet.toLowerCase()} ${walletNonce(sandbox, wallet)}`;
  const isBusy = isRedeeming(sandbox, wallet) || isWaiting(sandbox, NETWORKS.polygon, wallet);
  if (!isBusy && !isBusyAtFirst(sandbox, wallet, turn)) return;
  const isInOtherWords = isAmong(0.2, turn, 'busy');
  throw refusal(
    sandbox,
    wallet,
    isInOtherWords ? 'wallet has in-flight action' : 'wallet busy: active action exists',
  );
}

/** Refuses a transaction of a deposit wallet whose turn it is not. */
export function needTurn(sandbox: Sandbox, wallet: string, nonce: number): void {
  const next = walletNonce(sandbox, wallet);
  if (sandbox.now() < (heardAt(sandbox).get(wallet.toLowerCase()) ?? 0)) {
    throw refusal(sandbox, wallet, `wallet registry validation failed: wallet ${wallet} is not registered`);
  }
  needIdle(sandbox, wallet);
  if (nonce !== next) {
    throw refusal(sandbox, wallet, `batch nonce ${nonce} does not match on-chain nonce ${next}`);
  }
}

/** As the backend's own refusal, or as one of somebody behind it. */
function refusal(sandbox: Sandbox, wallet: string, words: string): Refusal {
  return hasHabit(sandbox, 'relayer-quoted-in-details', wallet)
    ? new Refusal(502, 'UPSTREAM_ERROR', 'The venue did not take this transaction.', { error: words })
    : new Refusal(400, 'RELAYER_REFUSED', words);
}
