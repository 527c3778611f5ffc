import { type ConnectedSandbox, connectSandbox } from '../../../jest/sandbox.ts';
import { ORIGIN } from '../../testing/exchangeTrader.ts';
import { readyPerson } from '../../testing/readyPerson.ts';
import { tokenBySymbol } from '../../world/chains/tokens.ts';
import { steerHabits } from '../../world/money/habits.ts';

let sandbox: ConnectedSandbox;
beforeEach(() => {
  sandbox = connectSandbox();
  steerHabits(sandbox, []);
});
afterEach(() => sandbox.disconnect());

async function quote(request: object) {
  const { evm, venue } = readyPerson(sandbox, 'ada@example.com');
  const { token } = sandbox.signIn('ada@example.com');
  const answer = await fetch(`${ORIGIN}/api/relay/quote`, {
    method: 'POST',
    headers: { authorization: `Bearer ${token}` },
    body: JSON.stringify({
      user: venue,
      recipient: evm,
      originChainId: 137,
      originCurrency: tokenBySymbol('polygon', 'pUSD').asset,
      amount: '20000000',
      ...request,
    }),
  });
  return answer.json();
}

test.each([
  [1, '0xA0b86991c6218b36c1d19D4a2e9Eb0cE3606eB48', '19940000'],
  [56, '0x8AC76a51cc950d9822D68b83fE1Ad97B32Cd580d', '19940000000000000000'],
])(
  'chain %i gets dollars in the units of its own token',
  async (destinationChainId, destinationCurrency, amount) => {
    const { details } = await quote({ destinationChainId, destinationCurrency });
    expect(details.currencyOut).toMatchObject({ amount, amountFormatted: '19.94' });
  },
);

test('a small amount is refused as too low', async () => {
  const request = {
    destinationChainId: 8453,
    destinationCurrency: tokenBySymbol('base', 'USDC').asset,
    amount: '1000',
  };
  expect(await quote(request)).toMatchObject({ error: { message: expect.stringContaining('too low') } });
});
