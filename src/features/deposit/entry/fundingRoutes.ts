// Every way to add cash begins here, and `transfers/entry/cashOutRoutes.ts` has those out of it. Loaded with the first
// screen: keep it small.
import { type Href, router } from 'expo-router';
import type { LinkedPredictionAccount } from '@/core/trading/linked/linkedAccountRecords';
import { selectedPredictionTradingAccount } from '@/core/trading/linked/linkedAccountStore';
import { buildLegacyWithdraw } from '@/core/trading/orders/legacyWithdraw';
import type { OldSafe } from '@/core/trading/setup/oldSafe';
import { openAccountFunding } from '@/features/accounts/accountSheets';
import { openScreen } from '@/frame/navigationGuard';
import {
  buildFundingTransferRouteParams,
  type FundingTransferInput,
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

/** One deposit in the list of all, with its reference and the way to support. */
export const openDepositReceipt = ({
  id,
  destination,
}: {
  id: string;
  /** The balance that it went to. */
  destination: string;
}): void => openScreen({ pathname: '/funding/deposit', params: { destination, receipt: id } });

/** What has gone to Cash, the newest first. */
export const openCashDeposits = (): void => openDepositReceipt({ id: 'all', destination: 'polymarket' });

export function openTransferActionModal(input: FundingTransferInput): void {
  router.push({ pathname: '/transfer-action', params: buildFundingTransferRouteParams(input) } as Href);
}

/**
 * The account whose cash stands beside the button: a linked one, or null for the managed one. Left out, it is the one
 * that pays for trades.
 */
export type CashOwner = LinkedPredictionAccount | null;

/** On Hyperliquid only the managed account trades. */
export const payerOn = (platform?: string): CashOwner =>
  platform === 'hyperliquid' ? null : selectedPredictionTradingAccount();

interface PredictionDepositOptions {
  account?: CashOwner;
  platform?: string;
  /** "transfer" asks for the transfer sheet, whatever else is given. */
  entry?: string;
  recipientOverride?: string;
  tokenAddress?: string;
}

/**
 * Adds cash for predictions: by the deposit screen, unless something asks for more than plain Polymarket cash. A linked
 * account gets it out of the managed one.
 */
export function openPredictionDeposit({
  platform,
  account = payerOn(platform),
  entry,
  recipientOverride,
  tokenAddress,
}: PredictionDepositOptions = {}): void {
  const isPlain = !recipientOverride && !tokenAddress;
  if (isPlain && platform !== 'hyperliquid' && entry !== 'transfer') {
    if (account) openAccountFunding(account);
    else openDepositFlow({ destination: 'polymarket' });
    return;
  }
  openTransferActionModal({
    flow: 'prediction-deposit',
    tokenAddress,
    platform: toPredictionFundingPlatform(platform),
    recipientOverride,
  });
}

/** The choice of ways to add cash. A linked account has one: out of the managed one. */
export function openPredictFunding(account: CashOwner = payerOn()): void {
  if (account) openAccountFunding(account);
  else openTransferActionModal({ flow: 'predict-funding' });
}

/** Moves what is left in an old Safe into the wallet that has replaced it. */
export const openOldSafeMove = ({ safe, depositWallet }: OldSafe): void =>
  openTransferActionModal({ ...buildLegacyWithdraw(safe, depositWallet), flow: 'prediction-withdraw' });
