import { renderAppHook } from '@test/renderAppHook';
import { startTestApp } from '@test/testApp';
import { waitFor } from '@testing-library/react';
import { useTokenAddressLookup } from './useTokenAddressLookup';

const BASE_USDC = '0x833589fCD6eDb6E08f4c7C32D4f71b54bdA02913';
const JUP = 'JUPyiwrYJFskUPiHa7hkeR8VUtAeFoSYbKedZNsDvCN';
const SLOW = { timeout: 10_000 };

const lookUp = (text: string, chain?: string) =>
  renderAppHook((props) => useTokenAddressLookup(props.text, props.chain), { initialProps: { text, chain } });

test.each([
  [` ${BASE_USDC} `, 'Base', { status: 'valid', chain: 'base', token: { symbol: 'USDC', decimals: 6 } }],
  [JUP, 'base', { status: 'valid', chain: 'solana', token: { symbol: 'JUP', address: JUP } }],
  [BASE_USDC, 'solana', { status: 'invalid', chain: 'bsc', token: null, error: null }],
  [
    BASE_USDC.replace('fCD', 'fcD'),
    'base',
    { status: 'invalid', token: null, error: 'Invalid token address.' },
  ],
  ['0'.repeat(30), undefined, { status: 'invalid', error: 'Address is not valid on SOLANA.' }],
  ['nineteen characters', undefined, { status: 'idle', error: null }],
])('%p, preferably on %p', async (text, chain, expected) => {
  const { result } = await lookUp(text, chain);
  await waitFor(() => expect(result.current).toMatchObject({ ...expected, isLoading: false }), SLOW);
});

test('the token of an earlier text is gone as soon as the text changes', async () => {
  const { result, rerender } = await lookUp(BASE_USDC, 'base');
  await waitFor(() => expect(result.current.token?.symbol).toBe('USDC'));
  rerender({ text: BASE_USDC.slice(0, -1), chain: 'base' });
  expect(result.current).toMatchObject({ status: 'validating', token: null, validatedAddress: '' });
});

test.each([
  [
    400,
    { success: false, error: 'Not today', message: 'Not today' },
    { status: 'error', error: 'Not today' },
  ],
  [
    200,
    { data: { address: BASE_USDC } },
    { token: { name: 'Unknown Token', symbol: '---', chainID: 'base' } },
  ],
])('the backend answers %i with %j', async (status, body, expected) => {
  const { sandbox } = await startTestApp();
  sandbox.faults.add({ kind: 'error', path: /token-metadata/, status, body });
  const { result } = await renderAppHook(() => useTokenAddressLookup(BASE_USDC, 'base'));
  await waitFor(() => expect(result.current).toMatchObject(expected));
});
