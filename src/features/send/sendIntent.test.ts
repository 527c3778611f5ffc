import type { PortfolioToken } from '@/core/assets/portfolio/portfolioToken';
import { aToken } from '@/features/assets/token.fixture';
import {
  checkContractRecipient,
  classifySendDestinationPolicy,
  isProxyBackedPredictionCashToken,
  NO_CONTRACT_RECIPIENT,
  type SendIntent,
  validateSendIntent,
} from './sendIntent';
import { RECIPIENT_KIND, RECIPIENT_STATUS, type SendRecipient } from './sendTypes';

const CASH_ACCOUNT = '0xAAAAaaaaAAAAaaaaAAAAaaaaAAAAaaaaAAAAaaaa';
const SENDER = '0xabcdef0000000000000000000000000000000001';
const SOLANA_WALLET = '7xKXtg2CW87d97TXJSDpbD5jBkheTqA83TZRuJosgAsU';

const to = (address: string, more: Partial<SendRecipient> = {}): SendRecipient => ({
  address,
  label: null,
  status: RECIPIENT_STATUS.VALID_ADDRESS,
  chain: 'polygon',
  kind: RECIPIENT_KIND.DIRECT,
  destinationAddresses: { eip155: address },
  ...more,
});

const onPolygon = (symbol: string, address: string, more: Partial<PortfolioToken> = {}) =>
  aToken(symbol, { chainID: 'polygon', address, decimals: 6, balance: '10000000', ...more });

const USDT = onPolygon('USDT', '0xc2132D05D31c914a87C6611C10748AEb04B58e8F');
const PUSD = onPolygon('pUSD', '0xC011a7E12a19f7B1f670d46F03B03f3342E82DFB');
const NATIVE_USDC = onPolygon('USDC', '0x3c499c542cEF5E3811e1192ce70d8cC03d5c3359');
const POL = onPolygon('POL', 'polygon:native', {
  extensions: { assetKeyV2: { chain: 'polygon', kind: 'native' } },
});

test.each<[string, PortfolioToken, Partial<SendRecipient>, object]>([
  ['pUSD', PUSD, {}, { behavior: 'direct', destinationClass: 'prediction_markets', receiveSymbol: 'pUSD' }],
  ['USDC', NATIVE_USDC, {}, { behavior: 'conversion', receiveSymbol: 'pUSD' }],
  ['POL', POL, {}, { behavior: 'conversion', receiveSymbol: 'pUSD' }],
  ['USDT', USDT, {}, { behavior: 'blocked', reason: 'PREDICTION_MARKETS_UNSUPPORTED_ASSET' }],
  [
    'a token of another chain',
    aToken('USDC'),
    { chain: 'base' },
    { behavior: 'blocked', reason: 'PREDICTION_MARKETS_REQUIRES_POLYGON' },
  ],
  [
    'USDT for somebody else',
    USDT,
    { address: SENDER },
    { behavior: 'direct', destinationClass: 'ordinary', receiveSymbol: 'USDT' },
  ],
  [
    'anything for an account of this kind that is not theirs',
    PUSD,
    { address: SENDER, kind: RECIPIENT_KIND.PREDICTION_MARKETS },
    { behavior: 'blocked', reason: 'MANAGED_ADDRESS_MISMATCH' },
  ],
])('the own cash account and %s', (_, token, recipient, policy) => {
  const destination = { token, chain: token.chainID, polymarketProxyAddress: CASH_ACCOUNT };
  expect(
    classifySendDestinationPolicy({
      ...destination,
      recipient: to(CASH_ACCOUNT.toLowerCase(), recipient),
    }),
  ).toMatchObject(policy);
});

const intent: SendIntent = {
  token: USDT,
  chain: 'polygon',
  senderAddress: SENDER,
  expectedSenderAddress: SENDER.toUpperCase().replace('0X', '0x'),
  recipient: to('0x0000000000000000000000000000000000000bad'),
  amount: '10',
  polymarketProxyAddress: CASH_ACCOUNT,
  operationSafeToRetry: true,
};

test('a send of the whole balance goes through, to the base unit', () => {
  expect(validateSendIntent(intent)).toMatchObject({
    valid: true,
    amountRaw: '10000000',
    balanceRaw: '10000000',
    policy: { behavior: 'direct' },
  });
});

test.each<[string, Partial<SendIntent>]>([
  ['MISSING_TOKEN', { token: null }],
  ['MISSING_CHAIN', { chain: null }],
  ['TOKEN_CHAIN_MISMATCH', { chain: 'base' }],
  ['INVALID_TOKEN', { token: { ...USDT, decimals: 1.5 } }],
  ['MANAGED_BALANCE_NOT_TRANSFERABLE', { token: { ...PUSD, balanceSource: 'prediction-cash' } }],
  ['MISSING_SENDER', { senderAddress: null }],
  ['INVALID_SENDER', { senderAddress: SOLANA_WALLET }],
  ['SENDER_MISMATCH', { expectedSenderAddress: null }],
  ['SENDER_MISMATCH', { expectedSenderAddress: CASH_ACCOUNT }],
  ['MISSING_RECIPIENT', { recipient: null }],
  ['RECIPIENT_CHAIN_MISMATCH', { recipient: to(SENDER, { chain: 'base' }) }],
  ['INVALID_RECIPIENT', { recipient: to(SOLANA_WALLET) }],
  ['INVALID_RECIPIENT', { recipient: to(`0x${'0'.repeat(40)}`) }],
  ['DESTINATION_BLOCKED', { recipient: to(CASH_ACCOUNT) }],
  ['RETRY_BLOCKED', { operationSafeToRetry: false }],
  ['PREPARED_TRANSFER_EXPIRED', { preparedTransferExpiresAt: '2030-01-01T00:00:00Z', nowMs: 2e12 }],
  ['PREPARED_TRANSFER_EXPIRED', { preparedTransferExpiresAt: 'soon' }],
  ['INVALID_AMOUNT', { amount: '0.0000001' }],
  ['INVALID_AMOUNT', { amount: '0' }],
  ['INVALID_BALANCE', { balance: { raw: '10000000', decimals: 18 } }],
  ['AMOUNT_EXCEEDS_BALANCE', { balance: { raw: '9999999', decimals: 6 } }],
])('%s stops a send', (code, change) => {
  expect(validateSendIntent({ ...intent, ...change })).toMatchObject({ valid: false, code });
});

test('letter case tells wallets on Solana apart', () => {
  const token = aToken('SOL', { chainID: 'solana', address: 'solana:native', decimals: 9, balance: '5' });
  const onSolana = { ...intent, token, chain: 'solana', amount: '0.000000001', senderAddress: SOLANA_WALLET };
  const recipient = to(SOLANA_WALLET, { chain: 'solana' });
  const check = (expectedSenderAddress: string) =>
    validateSendIntent({ ...onSolana, recipient, expectedSenderAddress });
  expect(check(SOLANA_WALLET)).toMatchObject({ valid: true, amountRaw: '1' });
  expect(check(SOLANA_WALLET.replace('x', 'X'))).toMatchObject({ code: 'SENDER_MISMATCH' });
});

test('prediction cash is told from the pUSD in the own wallet', () => {
  const isCash = (token: PortfolioToken) => isProxyBackedPredictionCashToken(token, CASH_ACCOUNT);
  expect(isCash(PUSD)).toBe(false);
  expect(isCash({ ...PUSD, balanceSource: 'prediction-cash' })).toBe(true);
  expect(isCash({ ...PUSD, address: CASH_ACCOUNT.toLowerCase() })).toBe(true);
});

test('a token contract is one on its own chain only', async () => {
  const usdc = ' 0xA0b86991c6218b36c1d19D4a2e9Eb0cE3606eB48 ';
  expect(await checkContractRecipient(usdc, 'ethereum')).toEqual({
    verdict: 'blocked_token_contract',
    tokenSymbol: 'USDC',
  });
  expect(await checkContractRecipient(usdc, 'base')).toBe(NO_CONTRACT_RECIPIENT);
});
