import { isRecord } from '@/core/records';
import { sameEvmAddress } from './sameEvmAddress';

/** For whom a signature is valid. What is left out must not be named at all. */
interface Domain {
  name?: string;
  version?: string;
  chainId?: number;
  verifyingContract?: string;
}

const FIELDS = {
  name: 'string',
  version: 'string',
  chainId: 'uint256',
  verifyingContract: 'address',
  salt: 'bytes32',
} as const;
type Field = keyof typeof FIELDS;

const isGiven = (value: unknown): boolean => value !== undefined && value !== null && value !== '';

function isSame(field: Field, given: unknown, expected: unknown): boolean {
  if (!isGiven(expected)) return !isGiven(given);
  if (field === 'verifyingContract') return sameEvmAddress(String(given), String(expected));
  return field === 'chainId' ? Number(given) === expected : String(given) === expected;
}

/** Lists in what the domain of typed data is another one. */
export function compareDomain(
  { domain, types }: { domain: object; types: object },
  expected: Domain,
): string[] {
  const given = domain as Record<string, unknown>;
  const wanted = expected as Record<string, unknown>;
  const fields = Object.keys(FIELDS) as Field[];
  const differences = fields
    .filter((field) => !isSame(field, given[field], wanted[field]))
    .map((field) => `${field} ${given[field]} instead of ${wanted[field]}`);
  // The types may say themselves which fields of the domain are signed.
  const own = (types as Record<string, unknown>).EIP712Domain;
  const signed = fields.filter((field) => isGiven(wanted[field])).map((field) => `${FIELDS[field]} ${field}`);
  const said = Array.isArray(own) && own.map((field) => isRecord(field) && `${field.type} ${field.name}`);
  return said && said.join() !== signed.join() ? [...differences, `domain of (${said})`] : differences;
}
