import * as v from 'valibot';
import { FilledText, orNull } from '@/core/schemas';
import { createPersonStore } from '@/core/stores/createStore';

/** One wallet as the app keeps it: public facts only. */
export interface MPCWalletInfo {
  walletId: string;
  address: string;
  publicKey: string;
}

export interface MPCWalletPair {
  evm: MPCWalletInfo | null;
  solana: MPCWalletInfo | null;
}

type MPCStatus = 'disconnected' | 'connecting' | 'connected' | 'error';

interface MPCData {
  wallets: MPCWalletPair & { createdAt: number | null };
  session: { status: MPCStatus };
  ui: { error: string | null; progress: string | null };
}

interface MPCState extends MPCData {
  actions: {
    setWallets(wallets: MPCWalletPair): void;
    clearWallets(): void;
    setStatus(status: MPCStatus): void;
    setError(error: string | null): void;
    setProgress(progress: string | null): void;
    reset(): void;
  };
}

const initial: MPCData = {
  wallets: { evm: null, solana: null, createdAt: null },
  session: { status: 'disconnected' },
  ui: { error: null, progress: null },
};

const sessionFor = ({ evm, solana }: MPCWalletPair): MPCData['session'] => ({
  status: evm || solana ? 'connected' : 'disconnected',
});

const SavedWallet = orNull(
  v.object({ walletId: FilledText, address: FilledText, publicKey: v.fallback(v.string(), '') }),
);

const SavedWallets = v.object({
  wallets: v.object({
    evm: SavedWallet,
    solana: SavedWallet,
    createdAt: orNull(v.number()),
  }),
});

/** The signed-in person's two wallets, and how their connection stands. */
export const useMPCStore = createPersonStore<MPCState>(
  (set) => ({
    ...initial,
    actions: {
      setWallets: ({ evm, solana }) =>
        set({ wallets: { evm, solana, createdAt: Date.now() }, session: sessionFor({ evm, solana }) }),
      clearWallets: () => set({ wallets: { ...initial.wallets }, session: initial.session }),
      setStatus: (status) => set({ session: { status } }),
      setError: (error) => set(({ ui }) => ({ ui: { ...ui, error } })),
      setProgress: (progress) => set(({ ui }) => ({ ui: { ...ui, progress } })),
      reset: () => set({ ...initial, wallets: { ...initial.wallets } }),
    },
  }),
  {
    name: 'nuvra-mpc-wallets',
    storage: 'async',
    pick: ({ wallets }) => ({ wallets }),
    schema: SavedWallets,
    // What has happened since the start counts more than a record that was read late.
    merge: ({ wallets }, current) =>
      wallets && current.wallets === initial.wallets
        ? { ...current, wallets, session: sessionFor(wallets) }
        : current,
  },
);

export const selectMPCWallets = (state: MPCState) => state.wallets;
export const selectMPCSession = (state: MPCState) => state.session;
export const selectMPCUI = (state: MPCState) => state.ui;
export const selectIsMPCWalletConnected = ({ session, wallets }: MPCState) =>
  session.status === 'connected' && wallets.evm !== null;
export const selectHasMPCWallet = ({ wallets }: MPCState) => wallets.evm !== null || wallets.solana !== null;
export const selectHasCompleteMPCWallets = ({ wallets }: MPCState) =>
  wallets.evm !== null && wallets.solana !== null;

type Addresses = { evm: string | null; solana: string | null };
let lastAddresses: Addresses = { evm: null, solana: null };

/** The same object as long as both addresses stay the same, so that a screen is not drawn for nothing. */
export function selectMPCWalletAddresses({ wallets }: MPCState): Addresses {
  const evm = wallets.evm?.address ?? null;
  const solana = wallets.solana?.address ?? null;
  if (lastAddresses.evm !== evm || lastAddresses.solana !== solana) lastAddresses = { evm, solana };
  return lastAddresses;
}
