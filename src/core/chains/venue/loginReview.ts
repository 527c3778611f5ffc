import type { UnknownRecord } from '@/core/records';
import { Review } from '@/core/wallet/signing/review';
import { sameEvmAddress } from '@/core/wallet/signing/sameEvmAddress';
import { outermostType, type TypedDataTypes } from '@/core/wallet/signing/signWithMPC';
import { compareDomain } from '@/core/wallet/signing/typedDomain';
import { describeStruct } from '@/core/wallet/signing/typedStructs';
import { POLYMARKET_CHAIN_ID } from './polymarket';

const LOGIN = 'ClobAuth(address address,string timestamp,uint256 nonce,string message)';

interface TypedData {
  domain: object;
  types: TypedDataTypes;
  primaryType?: string;
  message: UnknownRecord;
}

/** For the login to the venue, which names no contract: nobody can spend with it. */
export const reviewVenueLogin = <Data extends TypedData>(signerAddress: string) =>
  new Review<Data>('venue login', ({ domain, types: { EIP712Domain, ...types }, primaryType, message }) => {
    const outermost = outermostType(types);
    const struct = describeStruct(types, outermost);
    return [
      ...compareDomain(
        { domain, types: { EIP712Domain } },
        { name: 'ClobAuthDomain', version: '1', chainId: POLYMARKET_CHAIN_ID },
      ),
      primaryType && primaryType !== outermost && `a ${primaryType}`,
      struct !== LOGIN && `a ${struct}`,
      !sameEvmAddress(String(message.address), signerAddress) && `address ${message.address}`,
    ];
  });
