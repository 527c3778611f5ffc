/**
 * The one gate for every address that the assistant brings. It lets through public "https:" addresses, in the
 * form in which the platform will read them.
 */
export function parseSafeCitationUrl(url: string | null | undefined): string | null {
  // biome-ignore lint/suspicious/noControlCharactersInRegex: these are what it looks for; parsers drop some silently.
  if (!url || url.length > 2048 || /[\u0000-\u001F\u007F]/.test(url)) return null;
  let address: URL;
  try {
    address = new URL(url);
  } catch {
    return null;
  }
  const { protocol, username, password, hostname, href } = address;
  if (protocol !== 'https:' || username || password || isLocalOrPrivateHostname(hostname)) return null;
  return href;
}

export type SafeCitationOpenResult =
  { status: 'invalid' } | { status: 'unsupported' | 'opened' | 'failed'; url: string };

interface UrlOpener {
  canOpenURL(url: string): Promise<boolean>;
  openURL(url: string): Promise<unknown>;
}

export async function openSafeCitationUrl(
  url: string | null | undefined,
  opener: UrlOpener,
): Promise<SafeCitationOpenResult> {
  const safe = parseSafeCitationUrl(url);
  if (safe === null) return { status: 'invalid' };
  try {
    if (!(await opener.canOpenURL(safe))) return { status: 'unsupported', url: safe };
    await opener.openURL(safe);
    return { status: 'opened', url: safe };
  } catch {
    return { status: 'failed', url: safe };
  }
}

const LOCAL_NAME = /^localhost$|\.(home\.arpa|localhost|internal|local|home|lan)$/;

function isLocalOrPrivateHostname(hostname: string): boolean {
  const host = hostname.replace(/^\[/, '').replace(/\]$/, '').replace(/\.$/, '').toLowerCase();
  const ipv4 = parseIpv4(host);
  if (ipv4) return isPrivateIpv4(ipv4);
  const ipv6 = parseIpv6(host);
  if (ipv6) return isPrivateIpv6(ipv6);
  return !host.includes('.') || LOCAL_NAME.test(host);
}

function parseIpv4(host: string): number[] | null {
  const bytes = /^\d{1,3}(\.\d{1,3}){3}$/.test(host) ? host.split('.').map(Number) : null;
  return bytes?.every((byte) => byte <= 255) ? bytes : null;
}

function isPrivateIpv4([first = 0, second = 0]: number[]): boolean {
  return (
    [0, 10, 127].includes(first) ||
    (first === 100 && second >= 64 && second <= 127) ||
    (first === 169 && second === 254) ||
    (first === 172 && second >= 16 && second <= 31) ||
    (first === 192 && second === 168)
  );
}

/** The 16 bytes of an address as URLs have it: hexadecimal groups, with "::" for zeros at most once. */
function parseIpv6(host: string): number[] | null {
  if (!host.includes(':')) return null;
  const [head = [], tail] = host.split('::').map((half) => (half ? half.split(':') : []));
  const zeros = tail ? Array<string>(8 - head.length - tail.length).fill('0') : [];
  return [...head, ...zeros, ...(tail ?? [])].flatMap((group) => {
    const value = Number.parseInt(group, 16);
    return [value >> 8, value & 0xff];
  });
}

function isPrivateIpv6(bytes: number[]): boolean {
  const [first = 0, second = 0] = bytes;
  const isUniqueLocal = (first & 0xfe) === 0xfc;
  const isLinkLocal = first === 0xfe && (second & 0xc0) === 0x80;
  if (isUniqueLocal || isLinkLocal) return true;
  // "::", "::1", and IPv4 addresses in the clothes of IPv6.
  const [marker, sameMarker] = bytes.slice(10);
  const holdsIpv4 =
    bytes.slice(0, 10).every((byte) => byte === 0) &&
    marker === sameMarker &&
    (marker === 0 || marker === 0xff);
  return holdsIpv4 && isPrivateIpv4(bytes.slice(12));
}
