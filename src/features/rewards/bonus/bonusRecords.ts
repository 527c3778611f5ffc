import * as v from 'valibot';
import { DateText, knownItems, maybe } from '@/core/schemas';
import { formatNumber } from '@/platform/formats';
import type { Translate } from '@/ui/language';

/** A moment in milliseconds, where the backend names one. */
const Moment = maybe(v.pipe(DateText, v.transform(Date.parse)));

const Bonus = v.looseObject({
  id: v.union([v.string(), v.number()]),
  /** US dollars. */
  amount: v.union([v.number(), v.pipe(v.string(), v.regex(/^\d+(\.\d+)?$/))]),
  status: v.string(),
  createdAt: Moment,
  expiresAt: Moment,
  claimedAt: Moment,
});
/** An amount that the backend holds for a person to claim. */
export type SurpriseBonusRecord = v.InferOutput<typeof Bonus>;

export const SurpriseBonuses = v.pipe(
  v.looseObject({ bonuses: knownItems(Bonus) }),
  v.transform(({ bonuses }) => bonuses),
);

/** Whether it was claimed. Some are paid a little later. */
export const isClaimed = ({ status }: SurpriseBonusRecord): boolean =>
  status === 'claimed' || isOnItsWay({ status });
export const isOnItsWay = ({ status }: Pick<SurpriseBonusRecord, 'status'>): boolean =>
  status === 'processing';

/** Only the claimed bonus itself proves the claim. */
export const ClaimedBonus = v.pipe(
  v.looseObject({ bonus: Bonus }),
  v.transform(({ bonus }) => bonus),
  v.check(isClaimed),
);

/** "1,234.50". */
export const formatBonusAmount = (amount: number | string): string =>
  formatNumber(Number(amount), { minimumFractionDigits: 2, maximumFractionDigits: 2 });

/** "5.00 USDC is on its way to your wallet." */
export const sayOnItsWay = (amount: number | string, t: Translate): string =>
  t('you.surpriseBonus.onItsWay', '{{amount}} USDC is on its way to your wallet.', {
    amount: formatBonusAmount(amount),
  });
