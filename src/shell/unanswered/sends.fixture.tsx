import { balanceOf } from '@sandbox/world/chains/ledger.ts';
import { type ChainName, tokenBySymbol } from '@sandbox/world/chains/tokens.ts';
import { renderApp } from '@test/renderApp';
import type { MoneyJourney } from '@test/unanswered';
import { act, fireEvent, screen, waitFor } from '@testing-library/react';
import { usePortfolioGateway } from '@/core/assets/portfolio/usePortfolioGateway';
import { enterCashSend, FRIEND } from '@/features/send/cash/cashSend.fixture';
import { SendRoute } from '@/features/send/SendRoute';
import { useSendFlowStore } from '@/features/send/sendFlowStore';
import { prepareTransferForReview } from '@/features/send/token/amount/prepareTransfer';
import { MINUTE, usable } from './steps.fixture';
import { heldOn } from './transfers.fixture';

const SOLANA_FRIEND = 'US517G5965aydkZ46HS38QLi7UQiSojurfbQfKCELFx';

const says = {
  done: /Delivered|has arrived|Transfer complete|[\d.]+( (?!not )[\w.]+)? sent/,
  notSent: /[\d.]+( [\w.]+)? not sent|Nothing was sent(?! again)|The transfer failed/,
  unknown: /On its way|Not confirmed yet|Still on its way/,
};

let portfolio: ReturnType<typeof usePortfolioGateway>;

function Send() {
  portfolio = usePortfolioGateway();
  return <SendRoute />;
}

async function openSend() {
  const { pathname } = await renderApp(<Send />, { path: '/send' });
  await screen.findByTestId('send.recipient');
  return {
    leave: () => void fireEvent.click(screen.getByTestId('transfer.header.close')),
    hasLeft: () => pathname() !== '/send',
  };
}

export const tokenSend = (chain: ChainName, symbol: string, amount: string): MoneyJourney => ({
  says,
  async open({ sandbox, person }) {
    const leaving = await openSend();
    const isSolana = chain === 'solana';
    const [senderAddress, address] = isSolana ? [person.solana, SOLANA_FRIEND] : [person.evm, FRIEND];
    return {
      async enter() {
        const find = () =>
          portfolio.getPortfolio().find((one) => one.chainID === chain && one.symbol === symbol);
        await waitFor(() => expect(find()).toBeDefined(), MINUTE);
        const token = find() ?? null;
        await act(async () => {
          const flow = useSendFlowStore.getState();
          flow.initSession({ source: 'token', token, chain, senderAddress, enableTokenSelection: false });
          flow.setRecipient({
            address,
            label: 'Maya',
            status: 'valid_address',
            chain,
            kind: 'direct',
            destinationAddresses: { [isSolana ? 'solana' : 'eip155']: address },
          });
          flow.setAmountStr(amount);
          if (await prepareTransferForReview()) flow.setStep('review');
        });
      },
      control: () => usable('send.review.confirm'),
      paid: () => -balanceOf(sandbox, chain, senderAddress, tokenBySymbol(chain, symbol).asset),
      ...leaving,
    };
  },
});

/** The same while nobody pays the fee for the person. */
export const withoutSponsor = (journey: MoneyJourney): MoneyJourney => ({
  ...journey,
  prepare({ sandbox }) {
    sandbox.faults.add({
      kind: 'error',
      status: 503,
      path: /evm-sponsorship/,
      times: Number.POSITIVE_INFINITY,
    });
  },
});

export const cashSend: MoneyJourney = {
  says,
  async open({ sandbox, person }) {
    const leaving = await openSend();
    return {
      enter: async () => act(() => enterCashSend()),
      control: () => usable('send.cash.confirm'),
      paid: () => -heldOn('polymarket', { sandbox, person }),
      ...leaving,
    };
  },
};
