import { startTestApp } from '@test/testApp';
import { waitFor } from '@testing-library/react';
import { isBeingTold } from './followUnsettled';
import type { SentRelayOutcome } from './relayOutcome';
import { TransferTeller } from './transferTeller';
import { openUnsettledTransfers } from './unsettledTransfers';

test('an end that no toast could tell yet is not forgotten for a screen that has not heard of it', async () => {
  const { person } = await startTestApp();
  const terms = {
    user: person.evm,
    originChainId: 137,
    originCurrency: '0xC011a7E12a19f7B1f670d46F03B03f3342E82DFB',
    destinationChainId: 1337,
    destinationCurrency: '0x00000000000000000000000000000000',
    amount: '25000000',
    recipient: person.evm,
  };
  const label = { amount: '25', fromToken: 'Cash', toToken: 'Hyperliquid HIP-4' };
  const records = openUnsettledTransfers();
  const sent = { requestId: '0x01', txHashes: ['0xab'], startedAt: Date.now() };
  const at = (state: SentRelayOutcome['state'], status: string): SentRelayOutcome => ({
    ...sent,
    state,
    status,
  });
  const find = () => records.lookUp(({ requestId }) => requestId === sent.requestId);
  await records.remember(terms, sent, label);
  /** The records are changed one after the other: once this change is through, so is all that had begun before. */
  const settle = async () => {
    await new Promise((resolve) => setTimeout(resolve));
    await records.remember({ ...terms, amount: '1' }, { ...sent, requestId: '0x03' }, label);
  };

  const earlier = new TransferTeller({ terms, requestId: sent.requestId, label });
  earlier.show(at('delivered', 'success'));
  expect(isBeingTold({ ...terms, ...sent })).toBe(true);

  // The person sends the same again, and Relay can't be asked about the first one.
  const latest = new TransferTeller({ terms, requestId: '0x02', label });
  latest.enter(jest.fn());
  latest.show(at('pending', 'pending'));
  await settle();
  expect(await find()).toHaveLength(1);

  // Nobody has answered for an hour.
  latest.rest();
  await settle();
  expect(await find()).toHaveLength(1);

  latest.show(at('delivered', 'success'));
  await waitFor(async () => expect(await find()).toHaveLength(0));
});
