/**
 * The address in lower case, or undefined for what is none. Addresses come from links and from what people paste, and
 * must not choose which request is sent.
 */
export function readWalletAddress(text: string | null | undefined): string | undefined {
  const address = text?.trim().toLowerCase() ?? '';
  return /^0x[\da-f]{40}$/.test(address) ? address : undefined;
}
