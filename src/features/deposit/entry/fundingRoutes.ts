// Every way into and out of cash begins here. Loaded with the first screen: keep it small.
import { type Href, router } from 'expo-router';
import {
  buildFundingTransferRouteParams,
  type FundingTransferInput,
  type PredictionWithdrawFields,
  toPredictionFundingPlatform,
} from './fundingTransferParams';

/** The screen that gives an address to send crypto to. */
export function openDepositFlow({
  destination,
  method,
}: {
  destination?: string;
  method?: string;
} = {}): void {
  const params = { ...(destination && { destination }), ...(method && { method }) };
  router.push({ pathname: '/funding/deposit', params } as Href);
}

export function openTransferActionModal(input: FundingTransferInput): void {
  router.push({ pathname: '/transfer-action', params: buildFundingTransferRouteParams(input) } as Href);
}

interface PredictionDepositOptions {
  platform?: string;
  /** "transfer" asks for the transfer sheet, whatever else is given. */
  entry?: string;
  recipientOverride?: string;
  destinationLabel?: string;
  tokenAddress?: string;
}

/** Adds cash for predictions: by the deposit screen, unless something asks for more than plain Polymarket cash. */
export function openPredictionDeposit({
  platform,
  entry,
  recipientOverride,
  destinationLabel,
  tokenAddress,
}: PredictionDepositOptions = {}): void {
  const isPlain = !recipientOverride && !destinationLabel && !tokenAddress;
  if (isPlain && platform !== 'hyperliquid' && entry !== 'transfer') {
    openDepositFlow({ destination: 'polymarket' });
    return;
  }
  openTransferActionModal({
    flow: 'prediction-deposit',
    tokenAddress,
    platform: toPredictionFundingPlatform(platform),
    recipientOverride,
    destinationLabel,
  });
}

/** The choice of ways to add cash. */
export const openPredictFunding = (): void => openTransferActionModal({ flow: 'predict-funding' });

export const openCashOut = (): void => openTransferActionModal({ flow: 'cash-out' });

export const openPredictionWithdraw = (fields: PredictionWithdrawFields = {}): void =>
  openTransferActionModal({ ...fields, flow: 'prediction-withdraw' });
