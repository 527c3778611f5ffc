import { useAuthStore } from '@/core/auth/authStore';
import { readStoredWallets } from '@/core/trading/setup/storedWallets';
import { getMPCEVMAddress } from '@/core/wallet/signing/chainSigning';

export interface EvmLog {
  address: string;
  topics: string[];
  data: string;
}

/** Sponsors send through one of these contracts (ERC-4337), from version 0.6 to 0.9. */
const ENTRY_POINTS = [
  '0x5ff137d4b0fdcd49dca30c7cf57e578a026d2789',
  '0x0000000071727de22e5e9d8baf0edac6f37da032',
  '0x4337084d9e255ff0702461cf8895ce9e3b5ff108',
  '0x433709009b8330fda32311df1c2afa402ed8d009',
];
/** `UserOperationEvent`: its third topic is the wallet, the second word of its data says whether the calls have worked. */
const OPERATION_ENDED = '0x49628fd1471006c1482da88028e9ce4dbb080b815c9b0344d39e5a8e6ec1419f';

/**
 * Whether a sponsor's transaction has undone what it was to do for the signed-in person. It succeeds itself all the same,
 * and may hold other people's operations. Any other contract can write such lines, too, and whoever believed them would
 * pay again.
 */
export function isUndoneInside(logs: readonly EvmLog[]): boolean {
  const own = new Set(findOwnWallets().map(padAddress));
  const ends = logs.filter(
    ({ address, topics: [event, , wallet = ''] }) =>
      ENTRY_POINTS.includes(address.toLowerCase()) &&
      event?.toLowerCase() === OPERATION_ENDED &&
      own.has(wallet.toLowerCase()),
  );
  return ends.length > 0 && ends.every(({ data }) => /^0x[\da-f]{64}0{64}/i.test(data));
}

/** After a start, the profile may be there before the wallet. */
function findOwnWallets(): string[] {
  const { user } = useAuthStore.getState();
  const { proxy, legacySafe } = readStoredWallets(user);
  return [getMPCEVMAddress(), user?.bnbWallet, proxy, legacySafe].filter((address) => address != null);
}

const padAddress = (address: string) => `0x${address.slice(2).toLowerCase().padStart(64, '0')}`;
