import { useMemo } from 'react';
import type { UnknownRecord } from '@/core/records';
import type { NuvraSDK } from '@/core/sdk/NuvraSDK';
import { logout } from './logout';
import { checkUsername, updateUser } from './profileUpdate';

/** What a person can do with their account; the same functions as long as the SDK stays the same. */
export function useAuthMutations({ sdk }: { sdk: NuvraSDK | null }) {
  return useMemo(
    () => ({
      logout: () => logout(sdk),
      updateUser: (changes: UnknownRecord) => updateUser(sdk, changes),
      checkUsername: (name: string) => checkUsername(sdk, name),
    }),
    [sdk],
  );
}
