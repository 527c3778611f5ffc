import { tradingOutcome, viewAccount } from '@sandbox/world/hyperliquid/arrange.ts';
import { seenActions } from '@sandbox/world/hyperliquid/traffic.ts';
import { setupMPCAgent } from '@/core/hyperliquid/agent/agentManagers';
import { getAgentExchangeClient } from '@/core/hyperliquid/agentSlot';
import { loadSubscriptionClient } from '@/core/hyperliquid/loadClients';
import { useMPCStore } from '@/core/wallet/mpcStore';
import { sandbox } from './outside';
import { launch, signIn, until } from './phone';

test('with the phone’s globals alone, an agent is set up, signs an order and hears of it, also after a lost socket', async () => {
  const { evm } = await signIn();
  await launch();
  await until('the wallet is loaded', () => useMPCStore.getState().wallets.evm);
  expect(await setupMPCAgent(evm)).toEqual(expect.objectContaining({ success: true }));

  let pushed: number[] | undefined;
  const subscriptions = await loadSubscriptionClient();
  await subscriptions.openOrders({ user: evm }, ({ orders }) => {
    pushed = orders.map(({ oid }) => oid);
  });

  const order = { a: tradingOutcome(sandbox).asset, b: true, p: '0.05', s: '20', r: false };
  await getAgentExchangeClient(evm)?.order({ orders: [{ ...order, t: { limit: { tif: 'Gtc' } } }] });
  const { agents, openOrders } = viewAccount(sandbox, evm);
  expect(seenActions(sandbox, 'order')).toMatchObject([{ signer: agents[0]?.address }]);
  expect(openOrders).toHaveLength(1);

  const isPushed = () => pushed?.[0] === openOrders[0]?.oid;
  await until('the order is pushed', isPushed);
  pushed = undefined;
  sandbox.cutSockets();
  await until('the order is pushed over a new socket', isPushed);
});
