import * as v from 'valibot';
import { createFastPendingMoneyStore } from '@/core/stores/pendingMoney';

/**
 * Which token each combo has got that was bought on this phone, by account. The backend's list of what somebody holds
 * says, too, but it could pass off one combo as another, and have the dear one sold for the price of the cheap one.
 */
const bought = createFastPendingMoneyStore({
  name: 'combo tokens',
  key: (account: string) => `combos/tokens/${account.toLowerCase()}`,
  /** The picks by their combo's token. */
  schema: v.record(v.string(), v.string()),
  whenDamaged: {},
});

/** Far more than anybody holds at once. */
const MOST = 300;

/** A number as decimal text, whichever way it is written; undefined for what is none. */
export const readTokenId = (id: string): string | undefined =>
  /^(\d+|0x[\da-f]+)$/i.test(id.trim()) ? String(BigInt(id.trim())) : undefined;

/** The same for the same picks in any order. */
const namePicks = (positionIds: readonly string[]): string =>
  positionIds
    .map((id) => readTokenId(id) ?? id.trim().toLowerCase())
    .sort()
    .join();

export function noteBoughtToken(account: string, tokenId: bigint, positionIds: readonly string[]): void {
  bought.update(account, (known = {}) => {
    const { [String(tokenId)]: _again, ...others } = known;
    const latest = Object.entries(others).slice(1 - MOST);
    return { ...Object.fromEntries(latest), [String(tokenId)]: namePicks(positionIds) };
  });
}

/** Whether a token is another combo than that of these picks, as far as this phone has bought them. */
export function isOtherCombo(account: string, tokenId: bigint, positionIds: readonly string[]): boolean {
  const known = bought.read(account) ?? {};
  const picks = namePicks(positionIds);
  const noted = known[String(tokenId)];
  return noted === undefined ? Object.values(known).includes(picks) : noted !== picks;
}
