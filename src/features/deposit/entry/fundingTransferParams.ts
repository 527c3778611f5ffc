/**
 * How a request to move money into or out of cash travels in an address, and how it is read back from one. It carries no
 * texts: any link can open that address, and what stands on a money screen is taken for the app's own words.
 */

export type PredictionPlatform = 'polymarket' | 'hyperliquid';
/** "moveToDeposit" moves what lies in an old Safe into the person's present wallet; "withdraw" sends money out. */
type PredictionWithdrawMode = 'withdraw' | 'moveToDeposit';

interface PredictionDepositFields {
  tokenAddress?: string;
  platform?: PredictionPlatform;
  recipientOverride?: string;
}

export interface PredictionWithdrawFields {
  destinationChainId?: number;
  platform?: PredictionPlatform;
  mode?: PredictionWithdrawMode;
  sourceProxyAddress?: string;
  targetProxyAddress?: string;
}

export type FundingTransferRequest =
  | { kind: 'predict-funding' }
  | { kind: 'cash-out' }
  | ({ kind: 'prediction-deposit' } & PredictionDepositFields)
  | ({ kind: 'prediction-withdraw'; mode: PredictionWithdrawMode } & PredictionWithdrawFields)
  | { kind: 'unsupported' };

export interface FundingTransferInput extends PredictionDepositFields, PredictionWithdrawFields {
  flow: Exclude<FundingTransferRequest['kind'], 'unsupported'>;
}

const FIELDS = [
  'tokenAddress',
  'platform',
  'recipientOverride',
  'destinationChainId',
  'mode',
  'sourceProxyAddress',
  'targetProxyAddress',
] as const;

export type FundingTransferRouteParams = { flow: string } & Partial<Record<(typeof FIELDS)[number], string>>;

/** Leaves out what is empty, so that no address carries empty parameters. */
export function buildFundingTransferRouteParams(input: FundingTransferInput): FundingTransferRouteParams {
  const params: FundingTransferRouteParams = { flow: input.flow };
  for (const field of FIELDS) {
    const value = input[field];
    if (value !== undefined && value !== '') params[field] = String(value);
  }
  return params;
}

/** A parameter that an address names twice counts by its first value. */
type Param = string | readonly string[] | undefined;

export const toFundingTransferParamString = (value: Param): string | undefined =>
  typeof value === 'string' ? value : value?.[0];

export function toFundingTransferParamNumber(value: Param): number | undefined {
  const text = toFundingTransferParamString(value)?.trim();
  const number = text ? Number(text) : Number.NaN;
  return Number.isFinite(number) ? number : undefined;
}

export function toPredictionFundingPlatform(value: Param): PredictionPlatform | undefined {
  const platform = toFundingTransferParamString(value);
  return platform === 'polymarket' || platform === 'hyperliquid' ? platform : undefined;
}

export const toPredictionWithdrawPlatform = toPredictionFundingPlatform;

export const toPredictionWithdrawMode = (value: Param): PredictionWithdrawMode =>
  toFundingTransferParamString(value) === 'moveToDeposit' ? 'moveToDeposit' : 'withdraw';

/** Whose the addresses are is not asked here: whoever acts on the request must do that. */
export function resolveFundingTransferRequest(params: Record<string, Param>): FundingTransferRequest {
  const text = (field: (typeof FIELDS)[number]) => toFundingTransferParamString(params[field]);
  const kind = toFundingTransferParamString(params.flow);
  switch (kind) {
    case 'predict-funding':
    case 'cash-out':
      return { kind };
    case 'prediction-deposit':
      return {
        kind,
        tokenAddress: text('tokenAddress'),
        platform: toPredictionFundingPlatform(params.platform),
        recipientOverride: text('recipientOverride'),
      };
    case 'prediction-withdraw':
      return {
        kind,
        destinationChainId: toFundingTransferParamNumber(params.destinationChainId),
        platform: toPredictionWithdrawPlatform(params.platform),
        mode: toPredictionWithdrawMode(params.mode),
        sourceProxyAddress: text('sourceProxyAddress'),
        targetProxyAddress: text('targetProxyAddress'),
      };
    default:
      return { kind: 'unsupported' };
  }
}
