import { compareRelayCalls, isOwnCall } from '@/core/wallet/secure/relay/compareRelayCalls';
import { sameEvmAddress } from '@/core/wallet/signing/sameEvmAddress';
import { COMBO_CONTRACTS } from './comboContract';
import { POLYMARKET_CHAIN_ID } from './polymarket';
import { isOwnConversion, type ReviewedCalls, VENUE_DOLLARS } from './walletReviews';

interface BridgePayment {
  subject: string;
  wallet: string | null | undefined;
  /** At most so much, in base units. */
  most: bigint;
}

/**
 * Cash of the wallet that a bridge carries on, to where only the bridge knows. It goes to an address, or the bridge's own
 * contract takes what the same calls have approved. Cash may become USDC.e in the same wallet before.
 */
export const bridgePayment = ({ subject, wallet, most }: BridgePayment): ReviewedCalls => ({
  subject,
  wallet,
  async compare(calls) {
    const payments = calls.filter((call) => !isOwnConversion(call, wallet));
    const token = VENUE_DOLLARS.find((one) => payments.some(({ to }) => sameEvmAddress(to, one)));
    if (!token) return [`no payment of ${most} to a bridge`];
    const user = wallet ?? '';
    const called = payments.filter(isOwnCall).map(({ to }) => to.toLowerCase());
    const ofCombos = called.filter((to) => COMBO_CONTRACTS.includes(to));
    const { findRiskyContracts } = await import('@/core/wallet/secure/relay/riskyContracts');
    const powerful = await findRiskyContracts(POLYMARKET_CHAIN_ID, called, { payer: user, paysCoins: false });
    const risky = new Set([...ofCombos, ...powerful]);
    return [...compareRelayCalls(payments, { user, token, amount: most }, risky)];
  },
});
