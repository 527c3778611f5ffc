import { type Json, Refusal } from '../../api.ts';

/** The bridge's quotes as its third version words them, which soon is the only one. */

const KNOWN_FIELDS = [
  ...['user', 'recipient', 'originChainId', 'destinationChainId', 'originCurrency', 'destinationCurrency'],
  ...['amount', 'tradeType', 'refundTo', 'useDepositAddress', 'explicitDeposit'],
];

/** It takes nothing that it doesn't know. */
export function checkVersion3Fields(body: Json): void {
  const other = Object.keys(body).find((name) => !KNOWN_FIELDS.includes(name));
  if (other) throw new Refusal(400, 'INVALID_REQUEST', `Invalid request: "${other}" is not allowed`);
}

interface OldStep extends Json {
  requestId?: string;
  depositAddress?: string;
  items: { data: Json }[];
}

const APPROVE = '0x095ea7b3';

/** An answer of the versions before in the words of the third. */
export function inVersion3(answer: Json): Json {
  const { steps, fees, details, ...others } = answer as Json & {
    steps: OldStep[];
    fees: Json;
    details: Json;
  };
  const currency = (details.currencyIn as Json).currency;
  return {
    ...others,
    ...(steps[0]?.requestId && { requestId: steps[0].requestId }),
    steps: steps.flatMap(({ items, requestId: _, depositAddress, ...step }) =>
      items.map((item) => ({
        ...step,
        ...item,
        id: String(item.data.data).startsWith(APPROVE) ? 'approve' : 'authorize',
        ...(depositAddress && { depositAddress: { address: depositAddress } }),
      })),
    ),
    originGas: fees.gas,
    fees: {
      execution: { amountUsd: null },
      swap: { amountUsd: '0' },
      platform: fees.relayer,
      app: fees.app,
      sponsored: fees.subsidized,
      currency,
    },
    details: {
      ...details,
      currencyIn: { ...(details.currencyIn as Json), amountUsd: null },
      currencyOut: { ...(details.currencyOut as Json), amountUsd: null },
    },
  };
}
