import { type ISubscription, WebSocketTransport } from '@nktkas/hyperliquid';
import { createL1ActionHash } from '@nktkas/hyperliquid/signing';
import { anything } from '@test/anything';
import { recoverTypedDataAddress, zeroAddress } from 'viem';
import { queryClient } from '@/core/query';
import { clearAfterSignOut } from '@/core/signOut';
import { generateAgentWallet } from './agent/keys/agentWallet';
import { clearAgentExchangeClient, getAgentExchangeClient, hasAgentExchangeClient } from './agentSlot';
import {
  clearAllClients,
  createAgentExchangeClient,
  getInfoClient,
  getSubscriptionClient,
  getWsTransport,
  type PreparedHip4Action,
  signPreparedHip4Action,
} from './clients';
import { setHLTestnet } from './network';
import { hyperliquidKeys } from './queryKeys';
import { tolerateForeignEvents } from './tolerantSocket';

const ADA = `0x${'a'.repeat(40)}`;
const BEN = `0x${'b'.repeat(40)}`;
const agent = generateAgentWallet();
const unlock = (ownerAddress?: string) =>
  createAgentExchangeClient({ privateKey: agent.privateKey, ownerAddress });

afterEach(() => {
  setHLTestnet(false);
  clearAllClients();
  queryClient.clear();
});

test('the one unlocked agent is found by its owner alone, until a sign-out', async () => {
  const client = unlock(` ${ADA.toUpperCase()} `);
  clearAgentExchangeClient(BEN);
  expect(() => createAgentExchangeClient({ privateKey: '0x12', ownerAddress: BEN })).toThrow();
  expect([ADA, BEN, '', null].map(getAgentExchangeClient)).toEqual([client, null, null, null]);

  unlock(' ');
  expect([ADA, ' ', undefined].some(hasAgentExchangeClient)).toBe(false);

  unlock(BEN);
  await clearAfterSignOut();
  expect(hasAgentExchangeClient(BEN)).toBe(false);
});

test('a switch of network drops the clients, the agent and what was read', () => {
  const mainnet = getInfoClient();
  unlock(ADA);
  queryClient.setQueryData(hyperliquidKeys.userAbstraction(ADA), 'default');
  setHLTestnet(false);
  expect(getInfoClient()).toBe(mainnet);

  setHLTestnet(true);
  expect(getInfoClient().config_.transport).toMatchObject({
    isTestnet: true,
    apiUrl: 'http://localhost:8787/hyperliquid-testnet',
  });
  expect(hasAgentExchangeClient(ADA)).toBe(false);
  expect(queryClient.getQueryData(hyperliquidKeys.userAbstraction(ADA))).toBeUndefined();
});

test('the socket swallows only the refusal of a foreign event', () => {
  const throwing = (error: Error) => {
    class Socket {
      dispatchEvent() {
        throw error;
      }
    }
    const Tolerant = tolerateForeignEvents(Socket as unknown as typeof WebSocket);
    return () => new Tolerant('ws://nowhere').dispatchEvent(new Event('open'));
  };
  expect(throwing(new TypeError("parameter 1 is not of type 'Event'"))()).toBe(true);
  expect(throwing(new TypeError('listener is not a function'))).toThrow('listener');
});

test('a message without data reaches nobody, and breaks nothing', async () => {
  const subscribe = jest.spyOn(WebSocketTransport.prototype, 'subscribe');
  subscribe.mockResolvedValue({ unsubscribe: async () => {} } as ISubscription);
  const listener = jest.fn();
  await getSubscriptionClient().spotState({ user: ADA }, listener);
  const [, , receive] = subscribe.mock.calls[0] ?? [];
  for (const detail of [null, undefined, { user: ADA.toLowerCase() }]) {
    receive?.(Object.assign(new Event('spotState'), { detail }) as CustomEvent);
  }
  expect(listener.mock.calls).toEqual([[{ user: ADA.toLowerCase() }]]);
  getWsTransport()?.close();
  subscribe.mockRestore();
});

describe('a prepared action', () => {
  const ORDER = { type: 'order', orders: [{ a: 100000010, b: true, p: '0.5', s: '20' }], grouping: 'na' };

  function prepare(expiresAfter = Date.now() + 60_000): PreparedHip4Action {
    const terms = { action: ORDER, nonce: Date.now(), expiresAfter };
    return {
      ...terms,
      ownerAddress: ADA,
      expectedAgentAddress: agent.address,
      network: 'mainnet',
      actionHash: createL1ActionHash(terms).toUpperCase(),
    };
  }

  beforeEach(() => void unlock(ADA));

  test('is signed by the agent, over the hash that the backend named', async () => {
    const prepared = prepare();
    const { r, s, v } = await signPreparedHip4Action(ADA, prepared, anything);
    const signer = await recoverTypedDataAddress({
      domain: { name: 'Exchange', version: '1', chainId: 1337, verifyingContract: zeroAddress },
      types: {
        Agent: [
          { name: 'source', type: 'string' },
          { name: 'connectionId', type: 'bytes32' },
        ],
      },
      primaryType: 'Agent',
      message: { source: 'a', connectionId: prepared.actionHash.toLowerCase() as `0x${string}` },
      signature: { r, s, v: BigInt(v) },
    });
    expect(signer).toBe(agent.address);
  });

  const OWNER = 'Prepared HIP-4 owner does not match the active agent';
  const AGENT = 'Prepared HIP-4 agent is not unlocked';
  const INVALID = 'Prepared HIP-4 action is invalid or expired';

  test.each<[string, Partial<PreparedHip4Action>, string]>([
    ['another owner', { ownerAddress: BEN }, OWNER],
    ['another agent', { expectedAgentAddress: BEN }, AGENT],
    ['no agent', { expectedAgentAddress: undefined }, AGENT],
    ['the other network', { network: 'testnet' }, INVALID],
    ['a changed size', { action: { ...ORDER, orders: [{ ...ORDER.orders[0], s: '2000' }] } }, INVALID],
    ['fields in another order', { action: { grouping: 'na', type: 'order', orders: ORDER.orders } }, INVALID],
    ['another nonce', { nonce: 1 }, INVALID],
    ['a passed expiry', prepare(Date.now()), INVALID],
  ])('is refused with %s', async (_, changed, message) => {
    await expect(signPreparedHip4Action(ADA, { ...prepare(), ...changed }, anything)).rejects.toThrow(
      message,
    );
  });

  test('is refused for somebody whose agent is not the unlocked one', async () => {
    await expect(signPreparedHip4Action(BEN, { ...prepare(), ownerAddress: BEN }, anything)).rejects.toThrow(
      OWNER,
    );
  });
});
