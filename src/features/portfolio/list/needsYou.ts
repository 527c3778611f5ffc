import { HIDDEN } from '@/core/assets/formatters/hidden';
import { formatTokenAmount } from '@/core/assets/formatters/values';
import type { PredictionOrder } from '@/core/markets/account/openOrders';
import type { MoneyOnItsWay } from '@/core/moneyOnItsWay';
import { formatCountdown } from '@/core/positions/positionTexts';
import type { PredictionPosition } from '@/core/positions/predictionPosition';
import type { LinkedPredictionAccount } from '@/core/trading/linked/linkedAccountRecords';
import { getLinkedAccountDisplayLabel } from '@/core/trading/linked/linkedAccountStatus';
import type { OldSafe } from '@/core/trading/setup/oldSafe';
import { getCallState } from '@/features/positions/rows/callTexts';
import { describeOrder, getExpiringOrders } from '@/features/positions/scoreboard/linkedOrders';
import type { ConvertibleAsset } from '@/features/transfers/convert/convertibleAssets';
import type { Translate } from '@/ui/language';
import type { NeedsYouAction } from '../header/headerRecords';

export interface NeedsYouInput {
  moneyOnItsWay: readonly MoneyOnItsWay[];
  arrivals: readonly { asset: ConvertibleAsset; arrivedUiAmount: number; arrivedUsd?: number }[];
  /** Won, and ready to be paid out. */
  wins: readonly PredictionPosition[];
  orders: readonly PredictionOrder[];
  accounts: readonly LinkedPredictionAccount[];
  /** Those whose key this device lacks. */
  lockedAccounts: readonly LinkedPredictionAccount[];
  /** While something is left in it. */
  oldSafe?: OldSafe;
  isBalanceHidden: boolean;
  now: number;
}

/** What a press on each kind of item does. */
interface NeedsYouHandlers {
  follow: (money: MoneyOnItsWay) => void;
  convert: (asset: ConvertibleAsset) => void;
  dismissArrival: (asset: ConvertibleAsset) => void;
  collect: (wins: readonly PredictionPosition[]) => void;
  review: (order: PredictionOrder) => void;
  reimport: (accountId: string) => void;
  moveOldSafe: (oldSafe: OldSafe) => void;
}

/** What has ended or waits, the worst first: the next card may be off the screen. */
const WAITING: readonly MoneyOnItsWay['stage'][] = ['stuck', 'unfinished', 'returned'];

/** Money that did not arrive comes first, then what waits for the person, the most welcome first. What needs nobody can wait. */
export function buildNeedsYou(
  {
    moneyOnItsWay,
    arrivals,
    wins,
    orders,
    accounts,
    lockedAccounts,
    oldSafe,
    isBalanceHidden,
    now,
  }: NeedsYouInput,
  handlers: NeedsYouHandlers,
  t: Translate,
): NeedsYouAction[] {
  const { convert } = handlers;
  // Where a market paid both sides, nobody has called it.
  const hasTie = wins.some((win) => getCallState(win) === 'settled');
  const nameMoney = (money: MoneyOnItsWay): NeedsYouAction => ({
    kind: 'on-its-way',
    id: `on-its-way-${money.id}`,
    title: money.title,
    detail: money.detail,
    movement: money,
    onPress: () => handlers.follow(money),
    onDismiss: money.onDismiss,
  });
  const nameAll = (stage: MoneyOnItsWay['stage']) =>
    moneyOnItsWay.filter((money) => money.stage === stage).map(nameMoney);
  return [
    ...WAITING.flatMap(nameAll),
    ...arrivals.map(
      ({ asset, arrivedUiAmount, arrivedUsd }): NeedsYouAction => ({
        kind: 'deposit-arrived',
        id: `arrival-${asset.assetKey}`,
        title: t('portfolio.needsYou.arrivedTitle', '{{amount}} {{symbol}} landed on {{chain}}', {
          amount: isBalanceHidden ? HIDDEN : formatTokenAmount(arrivedUiAmount),
          symbol: asset.symbol,
          chain: asset.chainLabel,
        }),
        amount: arrivedUsd,
        onPress: () => convert(asset),
        onDismiss: () => handlers.dismissArrival(asset),
      }),
    ),
    ...(wins.length > 0
      ? [
          {
            kind: 'collect',
            id: 'collect-wins',
            title:
              wins.length === 1 || hasTie
                ? wins.map(({ question }) => question).join(' · ')
                : t('portfolio.needsYou.winsTitle', '{{count}} calls settled your way', {
                    count: wins.length,
                  }),
            detail: hasTie ? t('prediction.positionRow.metrics.payout', 'Payout') : undefined,
            amount: wins.reduce((sum, { potentialPayout }) => sum + potentialPayout, 0),
            onPress: () => handlers.collect(wins),
          } satisfies NeedsYouAction,
        ]
      : []),
    ...(oldSafe
      ? [
          {
            kind: 'old-safe',
            id: 'old-safe',
            title: t('oldSafe.found', 'Old Polymarket Safe funds are still there.'),
            amount: oldSafe.cash > 0 ? oldSafe.cash : undefined,
            onPress: () => handlers.moveOldSafe(oldSafe),
          } satisfies NeedsYouAction,
        ]
      : []),
    ...getExpiringOrders(orders, now).map(
      ({ order, expiresAt }): NeedsYouAction => ({
        kind: 'expiring',
        id: `expiring-${order.id}`,
        title: order.marketTitle || describeOrder(order, isBalanceHidden),
        detail: describeOrder(order, isBalanceHidden),
        expiresIn: formatCountdown(expiresAt - now) ?? t('portfolio.needsYou.inAMinute', 'under a minute'),
        onPress: () => handlers.review(order),
      }),
    ),
    ...lockedAccounts.map(
      ({ accountId }): NeedsYouAction => ({
        kind: 'reimport',
        id: `reimport-${accountId}`,
        title: getLinkedAccountDisplayLabel({ accountId }, accounts, t),
        detail: t('portfolio.needsYou.reimportDetail', 'Re-import to see balances and trade'),
        onPress: () => handlers.reimport(accountId),
      }),
    ),
    ...nameAll('undone'),
    ...nameAll('unclear'),
    ...nameAll('moving'),
  ];
}
