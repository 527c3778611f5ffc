import { secp256k1 } from '@noble/curves/secp256k1.js';
import { bytesToHex, type Hex, hexToBytes, keccak256, serializeTransaction } from 'viem';
import { privateKeyToAddress } from 'viem/accounts';
import { digest } from '../../../api.ts';
import type { Sandbox } from '../../../sandbox.ts';
import { signHash } from '../../people/keys.ts';
import { balanceOf, mint } from '../ledger.ts';
import { nonceOf, submit } from './chain.ts';
import type { Network } from './networks.ts';

/** An account of a service that sends transactions itself, with a real key. */
interface KeyAccount {
  address: string;
  privateKey: Hex;
}

export function keyAccount(name: string): KeyAccount {
  const { secretKey } = secp256k1.keygen(
    hexToBytes(`0x${digest('service key', name)}${digest(name)}`).slice(0, 48),
  );
  const privateKey = bytesToHex(secretKey);
  return { address: privateKeyToAddress(privateKey), privateKey };
}

function signWith({ privateKey }: KeyAccount, hash: Hex): { r: Hex; s: Hex; yParity: number } {
  const bytes = signHash(hexToBytes(hash), hexToBytes(privateKey), false);
  return {
    r: bytesToHex(bytes.slice(0, 32)),
    s: bytesToHex(bytes.slice(32, 64)),
    yParity: bytes[64] ?? 0,
  };
}

export interface Authorization {
  chainId: number;
  address: Hex;
  nonce: number;
  r: Hex;
  s: Hex;
  yParity: number;
}

/** Signs a call and sends it as a real transaction. The service never runs out of coins for gas. */
export function sendFrom(
  sandbox: Sandbox,
  network: Network,
  account: KeyAccount,
  call: { to: string; data: Hex; gas: bigint; authorization?: Authorization },
): Hex {
  const enough = 10n ** 20n;
  if (balanceOf(sandbox, network.name, account.address) < enough) {
    mint(sandbox, network.name, account.address, 'native', enough);
  }
  const transaction = {
    chainId: network.chainId,
    nonce: nonceOf(sandbox, network, account.address, true),
    to: call.to as Hex,
    data: call.data,
    gas: call.gas,
    maxFeePerGas: network.baseFee * 2n + network.priorityFee,
    maxPriorityFeePerGas: network.priorityFee,
    ...(call.authorization
      ? { type: 'eip7702' as const, authorizationList: [call.authorization] }
      : { type: 'eip1559' as const }),
  };
  const signature = signWith(account, keccak256(serializeTransaction(transaction)));
  return submit(sandbox, network, serializeTransaction(transaction, signature));
}
