/** Turns a selection into the exchange's own order. Brings the exchange's library: for screens that load late. */
import type { OrderParameters } from '@nktkas/hyperliquid/api/exchange';
import { cutPrice, cutSize } from '@/core/hyperliquid/orders/rounding';
import {
  decodeHip4Encoding,
  encodeHip4Outcome,
  getHip4OutcomeAssetId,
  getHip4OutcomeCoin,
  getHip4OutcomeTokenName,
  HIP4_OUTCOME_ASSET_ID_OFFSET,
  type Hip4Side,
} from '@/core/hyperliquid/outcomes/codec';
import { t } from '@/ui/language';
import {
  getHip4OrderNotional,
  getHip4UsableProbability,
  HIP4_MIN_NOTIONAL_USD,
  type Hip4OrderRequest,
} from './hip4Order';

type ExchangeOrder = OrderParameters['orders'][number];

interface BuiltHip4Order {
  order: ExchangeOrder;
  assetId: number;
  encoding: number;
  coin: string;
  tokenName: string;
  /** As they stand in the order. */
  formattedPrice: string;
  formattedSize: string;
  price: number;
  size: number;
  orderNotional: number;
}

const SHARE_DECIMALS = 0;

export function buildHip4Order(request: Hip4OrderRequest): BuiltHip4Order {
  const { outcomeId, outcomeSide, isBuy, tif } = request;
  const formattedPrice = written(() => cutPrice(request.price, SHARE_DECIMALS, 'spot'));
  const formattedSize = written(() => cutSize(request.size, SHARE_DECIMALS));
  const price = getHip4UsableProbability(Number(formattedPrice));
  const size = Number(formattedSize);
  if (price === null) throw new Error(t('hip4.order.invalidPrice', 'Enter a valid probability price.'));
  if (!(size > 0)) {
    throw new Error(t('hip4.order.noShares', 'Order size too small. Minimum is 1 share.'));
  }
  const orderNotional = getHip4OrderNotional(size, price);
  // The exchange counts shares at their present price, whatever somebody would pay for them.
  const worth = getHip4OrderNotional(size, request.middlePrice ?? price);
  if (isBuy && worth < HIP4_MIN_NOTIONAL_USD) {
    throw new Error(
      t('hip4.order.tooSmall', 'Minimum notional is {{minimum}}.', { minimum: `$${HIP4_MIN_NOTIONAL_USD}` }),
    );
  }
  const assetId = getHip4OutcomeAssetId(outcomeId, outcomeSide);
  return {
    order: { a: assetId, b: isBuy, p: formattedPrice, s: formattedSize, r: false, t: { limit: { tif } } },
    assetId,
    encoding: encodeHip4Outcome(outcomeId, outcomeSide),
    coin: getHip4OutcomeCoin(outcomeId, outcomeSide),
    tokenName: getHip4OutcomeTokenName(outcomeId, outcomeSide),
    formattedPrice,
    formattedSize,
    price,
    size,
    orderNotional,
  };
}

/** The library throws for what it cannot write. */
function written(format: () => string): string {
  try {
    return format();
  } catch {
    return '';
  }
}

/** Throws unless the order is for the selected side of the selected outcome. */
export function assertHip4OrderIdentity({
  order,
  outcomeId,
  outcomeSide,
  sdkAssetId,
}: {
  order: Pick<ExchangeOrder, 'a'>;
  outcomeId: number;
  outcomeSide: Hip4Side;
  sdkAssetId?: number;
}): void {
  const expected = getHip4OutcomeAssetId(outcomeId, outcomeSide);
  if (order.a !== expected) throw new Error(t('hip4.order.wrongAsset', 'Wrong HIP-4 order asset.'));
  if (sdkAssetId !== undefined && sdkAssetId !== expected) {
    throw new Error(t('hip4.order.otherAsset', 'SDK HIP-4 asset id does not match selection.'));
  }
  const named = decodeHip4Encoding(order.a - HIP4_OUTCOME_ASSET_ID_OFFSET);
  if (named?.outcomeId !== outcomeId || named.side !== outcomeSide) {
    throw new Error(t('hip4.order.mismatch', 'HIP-4 order asset does not match selection.'));
  }
}

/** What every report of a placement tells. */
export function buildHip4OrderAudit({
  built,
  network,
  sdkOutcomeSlug,
  sdkAssetId,
}: Pick<Hip4OrderRequest, 'sdkOutcomeSlug' | 'sdkAssetId'> & {
  built: BuiltHip4Order;
  network: 'mainnet' | 'testnet';
}) {
  const { order, encoding } = built;
  const identity = decodeHip4Encoding(encoding);
  return {
    network,
    outcomeId: identity?.outcomeId ?? Math.floor(encoding / 10),
    side: identity?.side ?? 'YES',
    encoding,
    activeCoin: built.coin,
    balanceToken: built.tokenName,
    expectedAssetId: built.assetId,
    outgoingAssetId: order.a,
    isBuy: order.b,
    price: order.p,
    size: order.s,
    ...('limit' in order.t && { tif: order.t.limit.tif }),
    ...(sdkOutcomeSlug !== undefined && { sdkOutcomeSlug }),
    ...(sdkAssetId !== undefined && { sdkAssetId }),
  };
}
