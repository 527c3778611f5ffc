import type { DelegationAuthorization, EvmCall } from '@/core/sdk/chainPlatform/GaslessService';

const word = (hex: string) => hex.replace(/^0x/, '').toLowerCase().padStart(64, '0');

export const encodeERC20Transfer = (tokenAddress: string, to: string, amount: bigint): EvmCall => ({
  to: tokenAddress,
  value: '0',
  data: `0xa9059cbb${word(to)}${word(amount.toString(16))}`,
});

/** The delegation authorization that a 65-byte signature belongs to, as the backend takes it. */
export function parseAuthorizationSignature(
  signature: string,
  chainId: number,
  contractAddress: string,
  nonce: number,
): DelegationAuthorization {
  const v = Number.parseInt(signature.slice(130, 132), 16);
  return {
    chainId,
    contractAddress,
    nonce,
    r: `0x${signature.slice(2, 66)}`,
    s: `0x${signature.slice(66, 130)}`,
    yParity: (v >= 27 ? v - 27 : v) === 0 ? 0 : 1,
  };
}

/** The base units of an entered amount. It may be written with an exponent, as numbers turned into text are. */
export function decimalAmountToBaseUnits(amount: string | number, decimals: number): bigint {
  if (!Number.isInteger(decimals) || decimals < 0) {
    throw new Error('Token decimals must be a non-negative integer');
  }
  const match = /^\+?(\d*)(?:\.(\d*))?(?:e([+-]?\d{1,3}))?$/i.exec(String(amount).trim());
  const [, whole = '', fraction = '', exponent = '0'] = match ?? [];
  const digits = BigInt(`${whole}${fraction}` || '0');
  if (digits === 0n) throw new Error('Token amount must be greater than zero');
  const places = decimals + Number(exponent) - fraction.length;
  if (places >= 0) return digits * 10n ** BigInt(places);
  const divisor = 10n ** BigInt(-places);
  if (digits % divisor !== 0n) throw new Error(`Token amount exceeds ${decimals} decimal places`);
  return digits / divisor;
}
