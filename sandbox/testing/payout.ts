/*
 * Takes a cash-out through its two steps for tests. orderPayout quotes, opens and places a sale;
 * payDeposit takes that sale and sends the USDC on Base. The sale carries what the second step
 * needs: the owner, the deposit address, the token and the units.
 */
import { bytesToHex, encodeFunctionData, erc20Abi, type Hex } from 'viem';
import type { Sandbox } from '../sandbox.ts';
import { sendFrom } from '../world/chains/evm/keyAccounts.ts';
import { NETWORKS } from '../world/chains/evm/networks.ts';
import { makeKeys } from '../world/people/keys.ts';
import { openRampSale, placeRampSale, quoteRampSale, type RampSale } from '../world/ramp/rampSales.ts';

/** For tests: chooses a bank on MoonPay's page for a cash-out. `amount` in whole USDC. */
export function orderPayout(sandbox: Sandbox, personId: string, cashOutId: string, amount: string): RampSale {
  const quote = quoteRampSale(sandbox, personId, {
    provider: 'moonpay',
    cryptoCurrency: 'usdc_base',
    network: 'base',
    fiatCurrency: 'USD',
    paymentMethod: 'ach_bank_transfer',
    cryptoAmount: amount,
  });
  // The sale refers to its quote by id, so the quote has to exist first. The cash-out's id goes
  // along as the partner's order id.
  const sale = openRampSale(sandbox, personId, {
    quoteId: quote.id,
    cryptoAmount: amount,
    partnerOrderId: cashOutId,
    redirectURL: 'http://localhost:8787/ramp/moonpay/sell-return',
  });
  placeRampSale(sale);
  return sale;
}

/** For tests: sends the sale's USDC from the person's own wallet, and gives the transaction's hash. */
export function payDeposit(sandbox: Sandbox, { ownerId, depositAddress, quote }: RampSale): Hex {
  const key = makeKeys(sandbox, ownerId).find(({ chain }) => chain === 'ethereum');
  if (!key) throw new Error('There is no wallet');
  // An ERC-20 transfer counts in the token's smallest units: 1.5 USDC, with six decimals, is
  // 1500000.
  const args = [depositAddress as Hex, quote.units] as const;
  return sendFrom(
    sandbox,
    NETWORKS.base,
    { address: key.address, privateKey: bytesToHex(key.privateKey) },
    {
      to: quote.currency.token.address,
      data: encodeFunctionData({ abi: erc20Abi, functionName: 'transfer', args }),
      gas: 200_000n,
    },
  );
}
