import { connectSdk } from '@sandbox/testing/connectedSdk';
import { findAnswerCosts } from '@test/altered';

const transfer = {
  asset: { chain: 'solana', kind: 'token', address: 'EPjFWdd5AufqSSqeM2qN1xzybapC8G4wEGGkZwyTDt1v' },
  recipient: 'US517G5965aydkZ46HS38QLi7UQiSojurfbQfKCELFx',
  amountRaw: '5000000',
} as const;
const calls = [{ to: `0x${'1'.repeat(40)}`, data: '0x', value: '1000' }];
const request = {
  destination: 'polymarket',
  assetKind: 'cash',
  purpose: 'onchain_transfer',
  assetSymbol: 'USDC',
  networkKey: 'base-usdc',
};

type Sdk = Awaited<ReturnType<typeof connectSdk>>['sdk'];

/** What each answer can't do without. Everything else may be missing, null or of another type. */
test.each<[string, (sdk: Sdk) => Promise<unknown>, string[], string[]]>([
  [
    'a prepared write',
    ({ chainPlatform }) => chainPlatform.prepareSolanaTransfer(transfer, 'key'),
    ['operationId', 'state', 'senderAmountRaw'],
    ['transaction.base64'],
  ],
  [
    'a sponsored transaction',
    ({ gasless }) => gasless.createEvmSponsorshipIntent(8453, calls, 'swap', 'key'),
    ['intentId', 'status'],
    ['authorizationData.chainId', 'authorizationData.contractAddress', 'authorizationData.nonce'],
  ],
  ['what gas costs', ({ gas }) => gas.getAllGas(), [''], []],
  [
    'the cash of the account',
    ({ predictionMarkets }) => predictionMarkets.getProxyBalance(),
    ['balance', 'balanceFormatted'],
    [],
  ],
  ['who brought the person', ({ affiliate }) => affiliate.checkAttribution(), [''], []],
  [
    'an address to pay into',
    ({ funding }) => funding.createDepositIntent(request),
    [
      ...['id', 'userId', 'destination', 'assetKind', 'assetSymbol', 'provider', 'originChainId'],
      ...['originNetworkName', 'originAddressFamily', 'originCurrency', 'originDecimals', 'depositAddress'],
      ...['destinationAddress', 'status', 'warnings[0]', 'createdAt', 'updatedAt', 'recordKind'],
    ].map((field) => `intent.${field}`),
    [],
  ],
])('%s', async (_, ask, all, record) => {
  const { sdk } = await connectSdk();
  const costs = await findAnswerCosts(() => ask(sdk));
  expect({ all: costs.all.sort(), record: costs.record.sort() }).toEqual({
    all: all.sort(),
    record: record.sort(),
  });
});
