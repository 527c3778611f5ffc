import { renderApp } from '@test/renderApp';
import { startTestApp } from '@test/testApp';
import { screen, within } from '@testing-library/react';
import { TransferReceiptSheet } from './TransferReceiptSheet';
import { openUnsettledTransfers } from './unsettledTransfers';

test.each([
  ['before anything was sent', [], 'Still processing', 'Not confirmed yet'],
  ['after the payment', ['0xab'], 'On its way', '15.00 USDT'],
])('of a transfer whose app was closed %s, the receipt says no more than is known', async (...known) => {
  const [, txHashes, headline, detail] = known;
  const { person } = await startTestApp();
  const terms = {
    user: person.evm,
    originChainId: 56,
    originCurrency: '0x55d398326f99059fF775485246999027B3197955',
    destinationChainId: 137,
    destinationCurrency: '0xC011a7E12a19f7B1f670d46F03B03f3342E82DFB',
    amount: '15000000000000000000',
    recipient: person.venue,
  };
  const label = { amount: '15', fromToken: 'USDT', toToken: 'Cash' };
  const transfer = { ...terms, requestId: '0x01', txHashes, startedAt: Date.now(), label };
  await openUnsettledTransfers().remember(terms, transfer, label);
  await renderApp(<TransferReceiptSheet transfer={transfer} onClose={jest.fn()} />);
  await screen.findByText(headline);
  const steps = within(screen.getByTestId('transferReceipt-timeline'));
  expect(steps.getByText('Sent from BNB Chain').parentElement).toHaveTextContent(detail);
});
