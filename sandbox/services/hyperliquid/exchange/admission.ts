import { defineState, type Sandbox } from '../../../sandbox.ts';
import {
  type Account,
  accountAt,
  ExchangeRefusal,
  isValidAgent,
  ownerOfAgent,
} from '../../../world/hyperliquid/accounts.ts';
import {
  actionHash,
  agentTypedData,
  type Network,
  ownerTypedData,
  signerOf,
} from '../../../world/hyperliquid/signing.ts';
import { DAY } from '../../../world/markets/catalogue/worldModel.ts';
import { type Envelope, isOwnerAction } from './actions.ts';

/** Who sent an action, and whether they may. */

const usedNonces = defineState(() => new Set<string>());

export function recoverSender(envelope: Envelope, network: Network): string | undefined {
  const { action, nonce, expiresAfter, signature } = envelope;
  const signed = isOwnerAction(action)
    ? ownerTypedData(action.type, action, Number(action.signatureChainId))
    : agentTypedData(actionHash(action, nonce, expiresAfter ?? undefined), network);
  return signerOf(signed, signature);
}

/** The account that the action is for. The nonce is spent from here on, whatever comes of the action. */
export function admit(sandbox: Sandbox, envelope: Envelope, network: Network, signer: string): Account {
  const { action, nonce, expiresAfter } = envelope;
  const now = sandbox.now();
  if (isOwnerAction(action)) {
    if (action.hyperliquidChain !== network) {
      throw new ExchangeRefusal('Mainnet and testnet require different signature.');
    }
    if (nonce !== ('time' in action ? action.time : action.nonce))
      throw new ExchangeRefusal('Nonce mismatch.');
  }
  const account = isOwnerAction(action) ? ownAccount(sandbox, signer) : tradingAccount(sandbox, signer);
  if (!account.isFunded) {
    throw new ExchangeRefusal(`User ${account.address} must deposit before performing actions.`);
  }
  if (typeof expiresAfter === 'number' && expiresAfter < now)
    throw new ExchangeRefusal('Action has expired.');
  if (nonce <= now - 2 * DAY) throw new ExchangeRefusal('Invalid nonce: nonce too low.');
  if (nonce >= now + DAY) throw new ExchangeRefusal('Invalid nonce: nonce too high.');
  const use = `${network}/${signer}/${nonce}`;
  if (usedNonces(sandbox).has(use)) throw new ExchangeRefusal('Invalid nonce: duplicate nonce.');
  usedNonces(sandbox).add(use);
  return account;
}

function ownAccount(sandbox: Sandbox, signer: string): Account {
  if (ownerOfAgent(sandbox, signer)) throw new ExchangeRefusal('An API Wallet cannot sign this action.');
  return accountAt(sandbox, signer);
}

/** Owners may trade with their own key, too. */
function tradingAccount(sandbox: Sandbox, signer: string): Account {
  const owner = ownerOfAgent(sandbox, signer);
  if (owner?.agents.some((agent) => agent.address === signer && isValidAgent(sandbox, agent))) return owner;
  const own = accountAt(sandbox, signer);
  if (own.isFunded) return own;
  throw new ExchangeRefusal(`User or API Wallet ${signer} does not exist.`);
}
