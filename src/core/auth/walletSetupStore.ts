import { createPersonStore } from '@/core/stores/createStore';
import { useAuthStore } from './authStore';

interface WalletSetup {
  mode: 'create' | 'import' | null;
  /** A recovery phrase on its way in. It lives in memory only, and not for long. */
  mnemonic: string | null;
  ownerUserId: string | null;
}

interface WalletSetupStore extends WalletSetup {
  setCreateMode(): void;
  setImportMode(mnemonic: string, ownerUserId?: string | null): void;
  clear(): void;
}

const nothing: WalletSetup = { mode: null, mnemonic: null, ownerUserId: null };

export const useWalletSetupStore = createPersonStore<WalletSetupStore>((set) => ({
  ...nothing,
  setCreateMode: () => set({ ...nothing, mode: 'create' }),
  setImportMode: (mnemonic, ownerUserId = null) =>
    set({ mode: 'import', mnemonic: mnemonic.trim(), ownerUserId }),
  clear: () => set(nothing),
}));

const { clear } = useWalletSetupStore.getState();
// A phrase that was typed in before somebody came is not theirs.
useAuthStore.subscribe(({ user }, before) => {
  if (user?.id !== before.user?.id) clear();
});
