import { renderApp } from '@test/renderApp';
import { fireEvent, screen, waitFor } from '@testing-library/react';
import { closeAccounts } from './closeAccounts';
import { RefundSolSheet } from './RefundSolSheet';

jest.mock('./closeAccounts', () => ({ closeAccounts: jest.fn() }));

const transactions = ['a', 'b'].map((serializedTransaction) => ({ serializedTransaction }));
const summary = { accountsToClose: 12, totalRentSol: 0.02447136 };
const subtitle = () => screen.getByTestId('refund-sol.subtitle').textContent;
const sent = () => screen.queryAllByTestId('refund-sol.signature').map((one) => one.textContent);

test('a run that breaks off keeps what it has sent on show, and can be repeated', async () => {
  const onCompleted = jest.fn();
  await renderApp(<RefundSolSheet {...{ transactions, summary, onCompleted }} message="Fees are low" />);
  expect(subtitle()).toContain('12 empty token accounts');
  expect(screen.getByText('0.0245 SOL')).toBeVisible();
  expect(screen.getByTestId('refund-sol.message')).toHaveTextContent('Fees are low');

  jest.mocked(closeAccounts).mockImplementationOnce(async (_, __, onProgress) => {
    onProgress(['first']);
    throw new Error('The node is busy');
  });
  const confirm = screen.getByTestId('refund-sol.confirm');
  fireEvent.click(confirm);
  expect(confirm).toBeDisabled();
  expect(await screen.findByText('The node is busy')).toBeVisible();
  await waitFor(() => expect(confirm).toBeEnabled());
  expect(sent()).toEqual(['first']);
  expect(onCompleted).not.toHaveBeenCalled();

  const signatures = ['first', 'second-signature'];
  jest.mocked(closeAccounts).mockResolvedValueOnce({ signatures });
  fireEvent.click(confirm);
  expect(await screen.findByText('Transaction second-s')).toBeVisible();
  await waitFor(() => expect(onCompleted).toHaveBeenCalledWith(signatures));
});

test.each([
  [{}, 'There is nothing to get back right now.'],
  [{ transactions, summary: { accountsToClose: 0, totalRentSol: 1 }, message: 'All in use' }, 'All in use'],
  [{ transactions: [], summary }, 'There is nothing to get back right now.'],
])('without an offer it only closes: %j', async (payload, text) => {
  await renderApp(<RefundSolSheet {...payload} />);
  expect(subtitle()).toBe(text);
  expect(screen.getByTestId('refund-sol.dismiss')).toBeEnabled();
  expect(screen.queryByText(/SOL$/)).toBeNull();
});
