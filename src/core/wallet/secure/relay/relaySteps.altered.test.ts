import { accountsOf } from '@sandbox/world/chains/accounts.ts';
import { type ChainName, tokenBySymbol } from '@sandbox/world/chains/tokens.ts';
import { findUnnoticed } from '@test/alterFields';
import { baseChainService } from '@/core/chains/evm/BaseChainService';
import { EVM_NATIVE_TOKEN_ADDRESS } from '@/core/chains/nativeTokens';
import { type ConnectedSandbox, connectSandbox } from '../../../../../jest/sandbox';
import type { RelayStepItem } from '../relaySteps';
import { type RelayPayment, reviewRelaySteps } from './reviewRelaySteps';

let sandbox: ConnectedSandbox;
beforeEach(() => {
  sandbox = connectSandbox();
  // What a contract is only the node says that the build names. This one never answers.
  baseChainService.setRpcEndpoints(['https://elsewhere.example/rpc']);
});
afterEach(() => sandbox.disconnect());

interface Call {
  to: string;
  data: string;
  value: string;
}

/** The calls of an honest quote that turns a payment into cash on the venue. */
async function askForCalls(payment: RelayPayment, recipient: string): Promise<Call[]> {
  const { asset: destinationCurrency } = tokenBySymbol('polygon', 'pUSD');
  const answer = await fetch('http://localhost:8787/api/relay/quote', {
    method: 'POST',
    headers: { authorization: `Bearer ${sandbox.signIn().token}` },
    body: JSON.stringify({ ...payment, recipient, destinationChainId: 137, destinationCurrency }),
  });
  const { steps } = await answer.json();
  const items: { data: Call }[] = steps.flatMap((step: { items: object[] }) => step.items);
  return items.map(({ data: { to, data, value } }) => ({ to, data, value }));
}

test.each<[ChainName, number, string, string, string[]]>([
  [
    'base',
    8453,
    'USDC',
    '25000000',
    [
      // Whoever may take the money.
      'other 0.data.1',
      'less 0.data.2',
      // Whoever takes it, which only Relay understands.
      'other 1.to',
      'other 1.data.0',
      'other 1.data.1',
      'more 1.data.2',
      'less 1.data.2',
      'other 1.data.3',
      'other 0.data.1 and 1.to',
      'less 0.data.2 and 1.data.2',
    ],
  ],
  ['polygon', 137, 'POL', '40000000000000000000', ['other 0.to', 'other 0.data', 'less 0.value']],
])(
  'of the calls on %s (%i) that take %s, only where it goes may differ, never how much',
  async (chain, originChainId, symbol, amount, unnoticed) => {
    const { evm: user, venue } = accountsOf(sandbox, sandbox.signIn().person.id);
    const { asset } = tokenBySymbol(chain, symbol);
    const originCurrency = asset === 'native' ? EVM_NATIVE_TOKEN_ADDRESS : asset;
    const payment = { user, originChainId, originCurrency, amount };
    const calls = await askForCalls(payment, venue);
    const isSigned = (change: (calls: unknown) => unknown) => {
      const items: RelayStepItem[] = (change(calls) as Call[]).map((data) => ({ data }));
      return reviewRelaySteps(items, payment).then(
        () => true,
        () => false,
      );
    };
    expect(await findUnnoticed(calls, isSigned)).toEqual(unnoticed);
  },
);
