import * as v from 'valibot';
import { isRecord, type UnknownRecord } from '@/core/records';
import { FilledText, Flag, orNull } from '@/core/schemas';
import { createPersonStore } from '@/core/stores/createStore';

/** The backend's record of a person, kept whole; these are the fields that the app reads. */
export interface UserProfile {
  id: number | string;
  userName?: string;
  /** Empty when the person has no picture. */
  avatar?: string;
  solWallet?: string | null;
  /** The address on every EVM chain. */
  bnbWallet?: string | null;
  isMPC?: boolean;
  notificationsEnabled?: boolean;
  notificationsToken?: string;
  polymarketProxyAddress?: string;
  polymarketWalletType?: string;
  polymarketLegacySafeAddress?: string;
  x?: object | null;
  discord?: object | null;
  [field: string]: unknown;
}

/** What null stands for: an empty field is one that was cleared, a wallet that is null was never made. */
const Cleared = v.pipe(
  v.null(),
  v.transform(() => undefined),
);
const ClearableText = v.union([v.string(), Cleared]);
const Wallet = v.nullable(v.string());
const Switch = v.union([v.boolean(), Cleared]);

const FIELDS = new Map<string, v.GenericSchema>([
  ['id', v.union([v.number(), FilledText])],
  ['userName', ClearableText],
  ['avatar', ClearableText],
  ['solWallet', Wallet],
  ['bnbWallet', Wallet],
  ['isMPC', Switch],
  ['notificationsEnabled', Switch],
  ['notificationsToken', ClearableText],
  ['polymarketProxyAddress', ClearableText],
  ['polymarketWalletType', ClearableText],
  ['polymarketLegacySafeAddress', ClearableText],
]);

/**
 * The fields of a profile or of a change to one. What is of another type than it should be counts as absent: the first
 * screen draws these, and the profile is kept, so that it would fail at every start.
 */
export function readProfileFields(record: UnknownRecord): Partial<UserProfile> {
  const fields = Object.entries(record).flatMap(([name, value]) => {
    const read = v.safeParse(FIELDS.get(name) ?? v.unknown(), value);
    return read.success ? [[name, read.output]] : [];
  });
  return Object.fromEntries(fields);
}

/** A profile is one once it says whose it is. */
export function readUserProfile(value: unknown): UserProfile | null {
  const { id, ...fields } = isRecord(value) ? readProfileFields(value) : {};
  return id === undefined ? null : { id, ...fields };
}

export interface WalletAddresses {
  bnbWallet?: string | null;
  solWallet?: string | null;
}

interface AuthData {
  user: UserProfile | null;
  /** The session subject that the profile was loaded for. */
  profileSubject: string | null;
  isSeedConfirmed: boolean;
  isGuestMode: boolean;
  profileStatus: 'idle' | 'loading' | 'ready' | 'error';
  profileError: string | null;
  /** Grows to ask for the profile to be loaded again. */
  profileRefreshRequests: number;
}

interface AuthActions {
  setProfileLoading(): void;
  setProfile(user: UserProfile, profileSubject: string): void;
  setProfileError(message: string): void;
  setUser(user: UserProfile | null): void;
  setSeedConfirmed(isSeedConfirmed: boolean): void;
  setGuestMode(isGuestMode: boolean): void;
  enterGuestMode(): void;
  /** Gives the profile the addresses of the person's own wallets. Whatever else it says, money for them goes there. */
  applyWalletAddresses(addresses: WalletAddresses): void;
  requestProfileRefresh(): void;
  reset(): void;
  clearError(): void;
}

type AuthState = AuthData & AuthActions;

const initial: AuthData = {
  user: null,
  profileSubject: null,
  isSeedConfirmed: false,
  isGuestMode: false,
  profileStatus: 'idle',
  profileError: null,
  profileRefreshRequests: 0,
};

const SavedAuth = v.object({
  user: v.fallback(v.pipe(v.unknown(), v.transform(readUserProfile)), null),
  profileSubject: orNull(FilledText),
  isSeedConfirmed: Flag,
  isGuestMode: Flag,
});

/** The signed-in person's profile and the account flags around it. */
export const useAuthStore = createPersonStore<AuthState>(
  (set, get) => ({
    ...initial,
    setProfileLoading: () => set({ profileStatus: 'loading', profileError: null }),
    setProfile: (user, profileSubject) =>
      set({ user, profileSubject, profileStatus: 'ready', profileError: null }),
    setProfileError: (profileError) => set({ profileStatus: 'error', profileError }),
    setUser: (user) => set({ user }),
    setSeedConfirmed: (isSeedConfirmed) => set({ isSeedConfirmed }),
    setGuestMode: (isGuestMode) => set({ isGuestMode }),
    enterGuestMode: () => set({ isGuestMode: true }),
    applyWalletAddresses({ bnbWallet, solWallet }) {
      const { user } = get();
      if (!user) return;
      // The same address in other letters stays as it is: records are kept under it.
      const isSameWallet = user.bnbWallet?.toLowerCase() === bnbWallet?.toLowerCase();
      const own: WalletAddresses = {
        ...(bnbWallet && !isSameWallet && { bnbWallet }),
        ...(solWallet && user.solWallet !== solWallet && { solWallet }),
      };
      if (Object.keys(own).length > 0) set({ user: { ...user, ...own } });
    },
    requestProfileRefresh: () =>
      set((state) => ({ profileRefreshRequests: state.profileRefreshRequests + 1 })),
    reset: () => set(initial),
    clearError: () => set({ profileStatus: 'idle', profileError: null }),
  }),
  {
    name: 'auth-storage',
    storage: 'async',
    pick: ({ user, profileSubject, isSeedConfirmed, isGuestMode }) => ({
      user,
      profileSubject,
      isSeedConfirmed,
      isGuestMode,
    }),
    schema: SavedAuth,
    // A profile that was loaded while the stored one was still being read is the newer one.
    merge: (saved, current) => (current.profileSubject ? current : { ...current, ...saved }),
  },
);

export const selectWalletInfo = ({ user }: AuthState) =>
  user && { solanaAddress: user.solWallet || '', bnbAddress: user.bnbWallet || '' };
export const selectNeedsBscWallet = ({ user }: AuthState): boolean => user !== null && !user.bnbWallet;
export const selectBnbWallet = ({ user }: AuthState): string | null => user?.bnbWallet ?? null;
