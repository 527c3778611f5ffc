/** True when both are there and name the same EVM address; letter case only carries a checksum. */
export function sameEvmAddress(a: string | null | undefined, b: string | null | undefined): boolean {
  return Boolean(a && b) && a?.toLowerCase() === b?.toLowerCase();
}
