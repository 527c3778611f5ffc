/** The dollars of Polygon. Plain constants: no chain service is needed here. */

export const POLYGON_NATIVE_USDC_ADDRESS = '0x3c499c542cef5e3811e1192ce70d8cc03d5c3359';
/** The bridged dollar that prediction cash is wrapped from and unwrapped to. */
export const POLYGON_USDC_ADDRESS = '0x2791Bca1f2de4661ED88A30C99A7a9449Aa84174';
/** Prediction cash. */
export const POLYGON_PUSD_ADDRESS = '0xC011a7E12a19f7B1f670d46F03B03f3342E82DFB';
/** What many exchanges pay out. */
export const POLYGON_USDT_ADDRESS = '0xc2132D05D31c914a87C6611C10748AEb04B58e8F';

export const POLYGON_STABLECOIN_DECIMALS = 6;
