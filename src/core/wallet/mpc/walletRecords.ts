import { isRecord, parseJson, parseNumeric, readText } from '@/core/records';
import { type Curve, curveOfWallet } from './curves';
import type { CreatedWallets } from './HTTPClient';

/** Where the client keeps its texts: the device's secure storage. */
export interface TextStorage {
  get(key: string): Promise<string | null>;
  set(key: string, value: string): Promise<void>;
  delete(key: string): Promise<void>;
}

/** What the device remembers of one wallet, so that signing needs no further question to the service. */
export interface WalletMeta {
  walletId: string;
  address: string;
  chain: string;
  curve?: Curve;
  mpcPublicKey: string;
  approvalPublicKey?: string;
  createdAt: number;
}

const keyOf = (walletId: string) => `wallet_meta_${walletId}`;

export async function storeWalletMeta(storage: TextStorage, meta: WalletMeta): Promise<void> {
  await storage.set(keyOf(meta.walletId), JSON.stringify(meta));
}

/** The record, or nothing when there is none or it is damaged: the service knows it all again. */
export async function loadWalletMeta(
  storage: TextStorage,
  walletId: string,
): Promise<WalletMeta | undefined> {
  const stored = parseJson((await storage.get(keyOf(walletId))) ?? '');
  if (!isRecord(stored) || stored.walletId !== walletId) return undefined;
  const address = readText(stored.address);
  const chain = readText(stored.chain);
  if (address === undefined || chain === undefined) return undefined;
  return {
    walletId,
    address,
    chain,
    curve: curveOfWallet({ curve: readText(stored.curve), chain }),
    mpcPublicKey: readText(stored.mpcPublicKey) ?? '',
    approvalPublicKey: readText(stored.approvalPublicKey),
    createdAt: parseNumeric(stored.createdAt) ?? 0,
  };
}

export async function deleteWalletMeta(storage: TextStorage, walletId: string): Promise<void> {
  await storage.delete(keyOf(walletId));
}

/** The local records of newly created wallets, but for their time. */
export function walletsOf(created: CreatedWallets): Omit<WalletMeta, 'createdAt'>[] {
  return [
    {
      walletId: created.evmWalletId,
      address: created.evmAddress,
      chain: 'ethereum',
      mpcPublicKey: created.evmPublicKey,
    },
    {
      walletId: created.solanaWalletId,
      address: created.solanaAddress,
      chain: 'solana',
      mpcPublicKey: created.solanaPublicKey,
    },
    {
      walletId: created.suiWalletId,
      address: created.suiAddress,
      chain: 'sui',
      mpcPublicKey: created.suiPublicKey,
    },
  ];
}
