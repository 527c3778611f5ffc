import { captureHandledError } from '@/core/analytics';
import { legacyNumberToDecimalString } from '@/core/chains/decimalAmounts';
import { polygonService } from '@/core/chains/evm/PolygonService';
import { POLYGON_STABLECOIN_DECIMALS } from '@/core/chains/polygonTokens';
import { formatUsd } from '@/core/figures';
import { queryClient } from '@/core/query';
import type { NuvraSDK } from '@/core/sdk/NuvraSDK';
import { noteOwner, type WorkOwner } from '@/core/session/owner';
import { translate } from '@/core/translate';
import { secureCoreService } from '@/core/wallet/secure/secureCoreService';
import { waitAtMost } from '@/platform/timeLimit';
import { BuyBalanceError } from '../orders/orderErrors';
import { parseSdkProxyPusdRaw, readCachedPolymarketBalance, readDecimal } from './balanceAmounts';
import { readAvailablePusd } from './tradingBalance';

/** An order waits for this, and the price on screen does not hold for long. */
const READING_MS = 8000;

interface BuyAmount {
  /** Dollars; without it the buy costs `size` times `price`. */
  usdcAmount?: number | null;
  size: number;
  price: number;
}

/** Fails, in words for the person, unless the wallet's spendable pUSD covers the buy. */
export async function ensurePolymarketBuyBalance(walletAddress: string, request: BuyAmount): Promise<void> {
  const sdk = secureCoreService.getSDK();
  if (!sdk) throw new Error('SDK not initialized');
  const required = getRequiredUnits(request);
  const owner = noteOwner();
  const exchangeReading = waitAtMost(READING_MS, readAvailablePusd());
  const { pusdRaw, usdceRaw = 0n } = await readWallet(sdk, walletAddress, owner);
  const available = await owner.settle(exchangeReading);

  let spendable = pusdRaw;
  for (const limit of [available, readCachedPolymarketBalance(queryClient, walletAddress)?.tradeableRaw]) {
    if (limit !== undefined && limit < spendable) spendable = limit;
  }
  if (spendable >= required) return;

  // Rounded apart, so that the two never read the same.
  const amounts = {
    need: writeCents(divideUp(required, CENT)),
    have: writeCents(spendable / CENT),
  };
  const message =
    usdceRaw >= CENT
      ? translate(
          'trade.order.shortWithUsdce',
          'Insufficient balance. You need {{need}} but only have {{have}} available pUSD. Convert your legacy USDC.e to pUSD to trade.',
          amounts,
        )
      : translate(
          'trade.order.short',
          'Insufficient balance. You need {{need}} but only have {{have}} available pUSD. Check open orders that may reserve cash, or add pUSD to continue.',
          amounts,
        );
  throw new BuyBalanceError(message, true);
}

/** From the chain; else from the backend; else as the screens last read it. Whoever takes too long is not waited for. */
async function readWallet(sdk: NuvraSDK, walletAddress: string, owner: WorkOwner) {
  const report = (error: unknown, step: string) =>
    captureHandledError(error, {
      location: `prediction.useUnifiedTrading.ensurePolymarketBuyBalance.${step}`,
      level: 'warning',
      tags: { feature: 'prediction', platform: 'polymarket', action: 'buy_balance_check' },
      context: { walletAddress, hasSdkProxyBalance: Boolean(sdk.predictionMarkets?.getProxyBalance) },
    });
  const readCached = () => readCachedPolymarketBalance(queryClient, walletAddress);
  let chainError: unknown;
  try {
    const cash = await owner.settle(waitAtMost(READING_MS, polygonService.getCashBalances(walletAddress)));
    if (cash) return { pusdRaw: cash.pusd, usdceRaw: cash.usdce };
  } catch (error) {
    owner.assertCurrent();
    chainError = error;
  }
  try {
    const answer = sdk.predictionMarkets?.getProxyBalance?.();
    const pusdRaw = parseSdkProxyPusdRaw(answer && (await waitAtMost(READING_MS, answer)));
    if (pusdRaw !== undefined) return { pusdRaw, usdceRaw: readCached()?.usdceRaw };
  } catch (error) {
    owner.assertCurrent();
    report(error, 'sdkFallback');
  }
  const cached = readCached();
  if (cached) return cached;
  report(chainError ?? 'Polymarket pUSD balance unavailable', 'polygonRead');
  throw new BuyBalanceError(
    translate('trade.order.balanceUnknown', 'Unable to verify your pUSD balance. Please try again.'),
    false,
  );
}

/** Enough digits for any size or price, and too few for the noise of floating point. */
const EXACT_DECIMALS = 9;
const CENT = 10_000n;

function getRequiredUnits({ usdcAmount, size, price }: BuyAmount): bigint {
  const product = typeof usdcAmount === 'number' ? exact(usdcAmount) * exact(1) : exact(size) * exact(price);
  return divideUp(product, 10n ** BigInt(2 * EXACT_DECIMALS - POLYGON_STABLECOIN_DECIMALS));
}

function exact(value: number): bigint {
  const units = readDecimal(legacyNumberToDecimalString(value, EXACT_DECIMALS) ?? '', EXACT_DECIMALS);
  if (units === undefined) throw new Error('Amount must be a positive number.');
  return units;
}

const divideUp = (amount: bigint, divisor: bigint): bigint => (amount + divisor - 1n) / divisor;
const writeCents = (cents: bigint): string => formatUsd(Number(cents) / 100);
