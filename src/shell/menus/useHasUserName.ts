import { useAuthStore } from '@/core/auth/authStore';

/** The menus belong to those who have finished arriving, which ends with a name. */
export function useHasUserName(): boolean {
  return useAuthStore(({ user }) => Boolean(user?.userName?.trim()));
}
