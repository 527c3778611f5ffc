/** The exchange calls its main dex ""; here it is kept under this name. */
export const MAIN_DEX_KEY = 'main';

export function normalizeUserAddress(address: string): string {
  return address.trim().toLowerCase();
}

export function normalizeDexName(dex?: string | null): string {
  return dex?.trim().toLowerCase() || MAIN_DEX_KEY;
}

/** The extra dexes, once each and sorted: the one form in which such lists are compared, stored and put into keys. */
export function normalizeRequestedDexNames(dexNames?: readonly string[] | null): string[] {
  return [...new Set((dexNames ?? []).map(normalizeDexName))].filter((dex) => dex !== MAIN_DEX_KEY).sort();
}

/** The record, unless it is somebody else's. */
export function ownRecord<State extends { user: string }>(user: string, state?: State): State | undefined {
  return state && normalizeUserAddress(state.user) === normalizeUserAddress(user) ? state : undefined;
}
