import { mint, transfer } from '@sandbox/world/chains/ledger.ts';
import { tokenBySymbol } from '@sandbox/world/chains/tokens.ts';
import { linkAccounts } from '@test/linkedAccounts';
import { renderApp } from '@test/renderApp';
import type { MoneyJourney } from '@test/unanswered';
import { ReceiveCryptoSheet } from '@/features/deposit/receive/ReceiveCryptoSheet';
import { holdingNobody, usable } from './steps.fixture';

const { asset: USDC } = tokenBySymbol('base', 'USDC');
const AMOUNT = 25_000_000n;

/** $25 that the person has in a wallet elsewhere, and sends to the address that they copy here. */
export const receiveCrypto: MoneyJourney = {
  says: { done: /Copied/, notSent: /could not be copied/, unknown: /…$/ },
  async open(app) {
    const { sandbox } = app;
    const [{ accountAddress: from }] = await linkAccounts(app);
    mint(sandbox, 'base', from, USDC, AMOUNT);
    let sent = 0n;
    const writeText = async (to: string) => {
      transfer(sandbox, { chain: 'base', asset: USDC, from, to, amount: AMOUNT });
      sent += AMOUNT;
    };
    Object.defineProperty(navigator, 'clipboard', { configurable: true, value: { writeText } });
    await renderApp(<ReceiveCryptoSheet chain="base" />);
    return { control: () => usable('receive.copy'), paid: () => sent, ...holdingNobody };
  },
};
