import { isAgreedFee } from '@/core/hyperliquid/approvals/builderConfig';
import type { PreparedHip4Action } from '@/core/hyperliquid/clients';
import { compareNonce } from '@/core/hyperliquid/nonces';
import { getHip4OutcomeAssetId } from '@/core/hyperliquid/outcomes/codec';
import type { PredictionPurchaseTerms } from '@/core/predictions/purchases/purchaseRecords';
import { readList, readRecord } from '@/core/records';
import { signingNow } from '@/core/serverClock';
import { Review } from '@/core/wallet/signing/review';
import { DOLLAR, needUnits } from '../cash/reviewMoney';
import type { PurchaseWish } from './preparePurchase';

/** It buys at once or not at all. Anything else could still buy when the person has long tried again. */
const AT_ONCE = JSON.stringify({ limit: { tif: 'Ioc' } });
/** Moving the cash for it takes minutes. */
const MOST_MS = 3_600_000;

/** For what an agent signs on the exchange. The whole action is compared: a field that isn't known here is one too many. */
export const reviewHip4Order = (
  { hip4OutcomeId, outcome }: PurchaseWish,
  { target }: PredictionPurchaseTerms,
  most: bigint,
  price: bigint,
) =>
  new Review<PreparedHip4Action>('HIP-4 purchase', async ({ action, nonce, expiresAfter }) => {
    const { type, orders, grouping, builder, ...others } = action;
    const [order = {}, ...more] = readList(orders).map(readRecord);
    const { a: asset, b: isBuy, p, s, r: isReduceOnly = false, t: kind, c: _, ...details } = order;
    const [size, limit] = [needUnits(String(s)), needUnits(String(p))];
    const wanted = hip4OutcomeId !== undefined && outcome && getHip4OutcomeAssetId(hip4OutcomeId, outcome);
    const cost = (size * limit) / DOLLAR;
    const { b: payee, f: tenths } = readRecord(builder) ?? {};
    const unknown = [...Object.keys(others), ...Object.keys(details)];
    return [
      type !== 'order' && `a ${type}`,
      unknown.length > 0 && `with ${unknown}`,
      more.length > 0 && `${more.length} more orders`,
      grouping !== 'na' && `grouped as ${grouping}`,
      asset !== wanted && `asset ${asset} instead of ${wanted}`,
      (isBuy !== true || isReduceOnly !== false) && 'a sale',
      JSON.stringify(kind) !== AT_ONCE && `an order of the kind ${JSON.stringify(kind)}`,
      compareNonce(nonce),
      expiresAfter > signingNow() + MOST_MS && `valid until ${expiresAfter}`,
      builder !== undefined &&
        !(await isAgreedFee(payee, Number(tenths) / 1000)) &&
        `fee of ${tenths} for ${payee}`,
      // The review shows the shares, too.
      target.kind === 'hip4_ioc' &&
        size !== needUnits(target.shares) &&
        `${size} instead of ${target.shares}`,
      limit > price && `price ${limit} instead of ${price}`,
      // Shares that are counted at the expected price cost more at the limit, which is on the review as well.
      cost > most + most / 10n && `costs ${cost} instead of ${most}`,
    ];
  });
