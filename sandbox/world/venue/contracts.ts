/** The venue's own contracts on Polygon, at their real addresses. */
export const VENUE_CONTRACTS = {
  exchange: '0xE111180000d2663C0091e4f400237545B87B996B',
  /** For markets of which only one may win. */
  negRiskExchange: '0xe2222d279d744050d28e00520010520000310F59',
  /** For combos and markets of version 2. */
  exchangeV3: '0xe3333700cA9d93003F00f0F71f8515005F6c00Aa',
  /** Pays out what was won in markets of version 2. */
  router: '0x12121212006e4CD160D18e3f00711DA5c3372600',
  /** Holds the shares of version 2. */
  positionManager: '0x006F54F7f9A22e0000CC2AB60031000000ae9fEF',
  conditionalTokens: '0x4D97DCd97eC945f40cF65F87097ACe5EA0476045',
  autoRedeemer: '0xa1200000d0002264C9a1698e001292D00E1b00af',
  binaryModule: '0x1000008dD9001B968442c1000017eaE6E0dA00Ba',
  negRiskModule: '0x200000900045e3B6259600682756002200028933',
  perpsDeposit: '0xDCa4af75705dbB50f62437045afF9921947917d2',
  adapter: '0xAdA100Db00Ca00073811820692005400218FcE1f',
  negRiskAdapter: '0xadA2005600Dec949baf300f4C6120000bDB6eAab',
  onramp: '0x93070a847efEf7F70739046A929D47a521F5B8ee',
  offramp: '0x2957922Eb93258b93368531d39fAcCA3B4dC5854',
} as const;
