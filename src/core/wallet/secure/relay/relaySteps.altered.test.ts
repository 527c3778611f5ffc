import { accountsOf } from '@sandbox/world/chains/accounts.ts';
import { type Contract, deploy, Revert } from '@sandbox/world/chains/evm/contracts.ts';
import { DEPOSITORY } from '@sandbox/world/chains/evm/relayDepository.ts';
import { type ChainName, tokenBySymbol } from '@sandbox/world/chains/tokens.ts';
import { steerHabits } from '@sandbox/world/money/habits.ts';
import { findUnnoticed, TOLD_TO_BRIDGE } from '@test/alterFields';
import { type Hex, padHex, toFunctionSelector, toHex } from 'viem';
import { type UserProfile, useAuthStore } from '@/core/auth/authStore';
import { baseChainService } from '@/core/chains/evm/BaseChainService';
import { EVM_NATIVE_TOKEN_ADDRESS } from '@/core/chains/nativeTokens';
import { type ConnectedSandbox, connectSandbox } from '../../../../../jest/sandbox';
import { RELAY_SOLANA, type RelayStepItem } from '../relaySteps';
import { RELAY_CONTRACTS } from './relayContracts';
import type { RelayPayment } from './relayPayment';
import { reviewRelaySteps } from './reviewRelaySteps';

let sandbox: ConnectedSandbox;
beforeEach(() => {
  sandbox = connectSandbox();
  steerHabits(sandbox, []);
  // What a contract is only the node says that the build names. This one never answers.
  baseChainService.setRpcEndpoints(['https://elsewhere.example/rpc']);
});
afterEach(() => sandbox.disconnect());

interface Call {
  to: string;
  data: string;
  value: string;
}

/** The steps of an honest quote that turns a payment into cash on the venue. */
async function askForSteps<Step>(payment: RelayPayment, recipient: string): Promise<Step[]> {
  const { asset: destinationCurrency } = tokenBySymbol('polygon', 'pUSD');
  const answer = await fetch('http://localhost:8787/api/relay/quote', {
    method: 'POST',
    headers: { authorization: `Bearer ${sandbox.signIn().token}` },
    body: JSON.stringify({ ...payment, recipient, destinationChainId: 137, destinationCurrency }),
  });
  const { steps } = await answer.json();
  const items: { data: Step }[] = steps.flatMap((step: { items: object[] }) => step.items);
  return items.map(({ data }) => data);
}

/** Whether the wallet would sign these steps. */
const isSigned = (steps: readonly object[], payment: RelayPayment): Promise<boolean> => {
  const items: RelayStepItem[] = steps.map((data) => ({ data }));
  return reviewRelaySteps(items, payment).then(
    () => true,
    () => false,
  );
};

test.each<[ChainName, number, string, string, string[]]>([
  [
    'base',
    8453,
    'USDC',
    '25000000',
    [
      // More is cut down to what this payment may cost.
      'more 0.data.2',
      'less 0.data.2',
      // Relay's own contract takes only from whoever calls it: what it was allowed stays there, unused.
      'other 1.to',
      ...TOLD_TO_BRIDGE,
      // Which contract carries the money on, only the answer can tell. No more than was agreed goes there.
      'other 0.data.1 and 1.to',
      'more 0.data.2 and 1.data.2',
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
    const steps = await askForSteps<Call>(payment, venue);
    const calls = steps.map(({ to, data, value }) => ({ to, data, value }));
    const areSigned = (change: (calls: unknown) => unknown) => isSigned(change(calls) as Call[], payment);
    expect(await findUnnoticed(calls, areSigned)).toEqual(unnoticed);
  },
);

describe('a call that only its contract understands', () => {
  const STRANGER: Hex = '0x3333333333333333333333333333333333333333';
  const word = (value: string | bigint) => padHex(typeof value === 'string' ? (value as Hex) : toHex(value));
  /** A contract that answers this question so, and undoes all other calls. */
  const answering = (question: string, answer: string | bigint): Contract => {
    const selector = toFunctionSelector(`function ${question}`);
    return ({ data }) => {
      if (!data.startsWith(selector)) throw new Revert('execution reverted');
      return word(answer);
    };
  };
  const silent: Contract = () => '0x';

  /** Whether the wallet would sign a free call beside a payment of USDC on Base. */
  async function isCallSigned(to: string, contract: Contract, namesRelay: boolean) {
    const { evm: user } = accountsOf(sandbox, sandbox.signIn().person.id);
    const bnbWallet = user;
    useAuthStore.setState({
      user: { id: 1, bnbWallet, polymarketLegacySafeAddress: OLD_SAFE } as UserProfile,
    });
    deploy(sandbox, 'base', to, contract);
    const { asset: originCurrency } = tokenBySymbol('base', 'USDC');
    const payment = { user, originChainId: 8453, originCurrency, amount: '25000000' };
    const approval = {
      to: originCurrency,
      data: `0x095ea7b3${word(to).slice(2)}${word(25_000_000n).slice(2)}`,
    };
    const list = RELAY_CONTRACTS as string[];
    if (namesRelay) list.push(DEPOSITORY);
    try {
      return await isSigned([approval, { to, data: '0x6a761202', value: '0' }], payment);
    } finally {
      list.length = 0;
    }
  }

  const OLD_SAFE = '0x4444444444444444444444444444444444444444';
  test.each<[string, string, Contract]>([
    ['the old Safe of the person', OLD_SAFE, silent],
    ['another Safe that obeys their key', STRANGER, answering('isOwner(address)', 1n)],
    ["the chain's own bridge", '0x4200000000000000000000000000000000000010', silent],
    ['a gateway that burns tokens', STRANGER, answering('counterpartGateway()', 7n)],
    ['another token', STRANGER, answering('balanceOf(address)', 0n)],
  ])('never goes to %s', async (_, to, contract) => {
    expect([await isCallSigned(to, contract, true), await isCallSigned(to, contract, false)]).toEqual([
      false,
      false,
    ]);
  });

  test("goes to a stranger's contract only while the build does not name Relay's", async () => {
    const someContract = answering('owner()', STRANGER);
    expect(await isCallSigned(STRANGER, someContract, true)).toBe(false);
    expect(await isCallSigned(STRANGER, someContract, false)).toBe(true);
  });
});

/** Also the bridge's name for the coin. */
const SYSTEM = '1'.repeat(32);

interface Instruction {
  programId: string;
  keys: { pubkey: string }[];
  /** In hex. */
  data: string;
}

/** An instruction with its parts named. The kind takes four bytes of the system's program, and one of others. */
function toParts({ programId, keys, data }: Instruction) {
  const bytes = Buffer.from(data, 'hex');
  const at = programId === SYSTEM ? 4 : 1;
  return {
    programId,
    accounts: keys.map(({ pubkey }) => pubkey),
    kind: bytes.readUIntLE(0, at),
    ...(bytes.length > at && { amount: String(bytes.readBigUInt64LE(at)) }),
    decimals: [...bytes.subarray(at + 8)],
  };
}

function fromParts({ programId, accounts, kind, amount, decimals }: ReturnType<typeof toParts>) {
  const start = Buffer.from([kind, ...(programId === SYSTEM ? [0, 0, 0] : [])]);
  const middle = Buffer.alloc(amount ? 8 : 0);
  if (amount) middle.writeBigUInt64LE(BigInt(amount));
  const data = Buffer.concat([start, middle, Buffer.from(decimals)]).toString('hex');
  return { programId, keys: accounts.map((pubkey) => ({ pubkey, isWritable: true })), data };
}

test.each<[string, string, string[]]>([
  [
    'USDC',
    '25000000',
    [
      // For whom an account is opened.
      ...[1, 2, 3, 4, 5].map((index) => `other 0.accounts.${index}`),
      'less 0.kind',
      // Out of another account that the wallet has for this token.
      'other 1.accounts.0',
      'other 1.accounts.2',
      'less 1.amount',
      // The token refuses decimals that are not its own.
      'more 1.decimals.0',
      'less 1.decimals.0',
    ],
  ],
  ['SOL', '2000000000', ['other 0.accounts.1', 'less 0.amount']],
])(
  'of the instructions on Solana that take %s, only where it goes may differ, never how much',
  async (symbol, amount, unnoticed) => {
    const { solana: user, venue } = accountsOf(sandbox, sandbox.signIn().person.id);
    const { asset } = tokenBySymbol('solana', symbol);
    const originCurrency = asset === 'native' ? SYSTEM : asset;
    const payment = { user, originChainId: RELAY_SOLANA, originCurrency, amount };
    const [step] = await askForSteps<{ instructions: Instruction[] }>(payment, venue);
    const instructions = step?.instructions.map(toParts);
    const areSigned = async (change: (instructions: unknown) => unknown) => {
      const altered = change(instructions) as ReturnType<typeof toParts>[];
      // What doesn't name the wallet can't take anything from it.
      const areItsOwn = altered.every(({ accounts }) => accounts.includes(user));
      return areItsOwn ? isSigned([{ instructions: altered.map(fromParts) }], payment) : false;
    };
    expect(await findUnnoticed(instructions, areSigned)).toEqual(unnoticed);
  },
);
