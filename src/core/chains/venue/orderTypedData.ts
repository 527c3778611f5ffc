import {
  getShareOrderDomain,
  POLYMARKET_DEPOSIT_WALLET_DOMAIN_NAME,
  POLYMARKET_DEPOSIT_WALLET_DOMAIN_VERSION,
  POLYMARKET_ORDER_TYPES,
  POLYMARKET_POLY_1271_TYPED_DATA_SIGN_TYPES,
  POLYMARKET_ZERO_BYTES32,
  SignatureType,
} from './polymarket';

/** An order as the backend hands it over to be signed. Amounts are whole numbers as text. */
export interface PolymarketOrderToSign {
  salt: string;
  maker: string;
  signer: string;
  tokenId: string;
  makerAmount: string;
  takerAmount: string;
  side: number;
  signatureType: number;
  timestamp: string;
  metadata: string;
  builder: string;
  negRisk?: boolean;
}

/** What the signing account signs: the order itself, or the order on behalf of a contract wallet. */
export function buildPolymarketOrderTypedData(order: PolymarketOrderToSign) {
  const { maker, signer, side, signatureType, metadata, builder } = order;
  const domain = getShareOrderDomain(order.tokenId, order.negRisk);
  const contents = {
    salt: wholeNumber(order.salt),
    maker,
    signer,
    tokenId: wholeNumber(order.tokenId),
    makerAmount: wholeNumber(order.makerAmount),
    takerAmount: wholeNumber(order.takerAmount),
    side,
    signatureType,
    timestamp: wholeNumber(order.timestamp),
    metadata,
    builder,
  };
  if (signatureType !== SignatureType.POLY_1271) {
    return { domain, types: POLYMARKET_ORDER_TYPES, primaryType: 'Order', message: contents } as const;
  }
  return {
    domain,
    types: POLYMARKET_POLY_1271_TYPED_DATA_SIGN_TYPES,
    primaryType: 'TypedDataSign',
    message: {
      contents,
      name: POLYMARKET_DEPOSIT_WALLET_DOMAIN_NAME,
      version: POLYMARKET_DEPOSIT_WALLET_DOMAIN_VERSION,
      chainId: domain.chainId,
      verifyingContract: signer,
      salt: POLYMARKET_ZERO_BYTES32,
    },
  } as const;
}

/** An empty text would silently count as 0. */
function wholeNumber(text: string): bigint {
  if (!/^\d+$/.test(String(text))) throw new Error('The order holds a number that cannot be signed.');
  return BigInt(text);
}
