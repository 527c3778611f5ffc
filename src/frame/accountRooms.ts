import type { ComponentType } from 'react';

/** A prediction account of the person's own that they have linked. */
export interface LinkedAccount {
  accountId: string;
  accountAddress: string;
  canSign: boolean;
}

/** What features know about the person's accounts. Each part is registered at start-up. */
export interface AccountRooms {
  /** One-click purchases tell the person themselves how their orders end. */
  isPurchaseOrder(orderId: string | undefined, person: { id: string; wallet: string }): boolean;
  /** A hook: the linked accounts, and whose they are. */
  useLinkedAccounts(): { userId?: string; accounts: readonly LinkedAccount[] };
  /** Follows collected winnings until the venue has paid them. */
  RedemptionRecovery?: ComponentType<{ enabled: boolean }>;
  /** Offers to write about a confirmed trade. */
  shareThesis?(source: { orderId: string; orderHash: string }): void;
}

const noLinkedAccounts = { accounts: [] };

export const accountRooms: AccountRooms = {
  isPurchaseOrder: () => false,
  useLinkedAccounts: () => noLinkedAccounts,
};

/** Call it from the shell’s `registerAll`, before the first screen: `useLinkedAccounts` must not change later. */
export function registerAccountRoom(room: Partial<AccountRooms>): void {
  Object.assign(accountRooms, room);
}
