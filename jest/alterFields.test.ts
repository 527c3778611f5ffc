import { findUnnoticed } from './alterFields';

const WALLET = `0x0${'a'.repeat(39)}`;
const PAYMENT = `0xa9059cbb${WALLET.slice(2).padStart(64, '0')}${'5'.padStart(64, '0')}`;
const ANSWER = { kind: 'safe', wallet: WALLET, call: { data: PAYMENT, value: '0' } };

type Answer = typeof ANSWER;

test.each<[string, (answer: Answer) => boolean, string[]]>([
  ['all', (answer) => JSON.stringify(answer) === JSON.stringify(ANSWER), []],
  [
    'no kind',
    ({ wallet, call }) => wallet === WALLET && call.data === PAYMENT && call.value === '0',
    ['other kind'],
  ],
  [
    'a field with another of the same answer',
    ({ kind, wallet, call }) =>
      kind === 'safe' &&
      call.value === '0' &&
      call.data === PAYMENT.replace(WALLET.slice(2), wallet.slice(2)),
    ['other wallet and call.data.1'],
  ],
  [
    'one of two fields',
    ({ kind, wallet, call }) =>
      (kind === 'safe') === (wallet === WALLET) && JSON.stringify(call) === JSON.stringify(ANSWER.call),
    ['other kind, other wallet'],
  ],
])('a check that compares %s leaves open what it should', async (_, isSigned, unnoticed) => {
  expect(await findUnnoticed(ANSWER, async (change) => isSigned(change(ANSWER) as Answer))).toEqual(
    unnoticed,
  );
});
