/** Names of tags, venues, sources and people, as the market page writes them. */

type Words = string | null | undefined;

/**
 * Keys are lower case, as `getPlatformDisplayName` lowers the name before it looks.
 */
const PLATFORM_NAMES = new Map([
  ['polymarket', 'Polymarket'],
  ['hyperliquid', 'Hyperliquid'],
  ['kalshi', 'Kalshi'],
]);

/**
 * Anything but a string becomes '', so callers need only one test for emptiness.
 */
const trimmed = (value: unknown): string => (typeof value === 'string' ? value.trim() : '');

/**
 * A single lower-case word counts too: 'crypto' is a slug, 'Crypto' is not.
 */
const isSlugLike = (text: string) => /^[a-z0-9]+([-_][a-z0-9]+)*$/.test(text);

const wordCase = (text: string) =>
  text
    .split(/[-_\s]+/)
    .filter(Boolean)
    .map((word) => word.charAt(0).toUpperCase() + word.slice(1))
    .join(' ');

/** The tags that were written for people, each once; slugs are left out. */
export function getTagDisplayNames(tags: readonly unknown[] | null | undefined): string[] {
  // Keyed by the lower-cased name, so of 'Crypto' and 'CRYPTO' the first spelling stays. A Map
  // keeps the order of the tags.
  const names = new Map<string, string>();
  for (const name of (tags ?? []).map(trimmed)) {
    const key = name.toLowerCase();
    if (name && !isSlugLike(name) && !names.has(key)) names.set(key, name);
  }
  return [...names.values()];
}

export function getCategoryDisplayName(
  tags: readonly unknown[] | null | undefined,
  category?: Words,
): string {
  // An empty category is still a given one: `??` does not go on to the first tag, and the result
  // is 'General'.
  const name = getTagDisplayNames(tags)[0] ?? trimmed(category ?? tags?.[0]);
  return isSlugLike(name) ? wordCase(name) : name || 'General';
}

export function getPlatformDisplayName(platform?: Words): string {
  const key = platform || 'polymarket';
  return PLATFORM_NAMES.get(key.toLowerCase()) ?? wordCase(key);
}

/** A resolution source in short: the host of a link, else the text itself. */
export function getSourceLabel(source: Words): string | undefined {
  const text = trimmed(source);
  // The host ends at the first slash, question mark or hash. A link with no host gives '', and the
  // whole text is used.
  const host = /^https?:\/\/(?:www\.)?([^/?#]*)/i.exec(text)?.[1];
  return host?.toLowerCase() || text || undefined;
}

/** Only web links are offered for opening. */
export function getSourceUrl(source: Words): string | undefined {
  const text = trimmed(source);
  return /^https?:\/\//i.test(text) ? text : undefined;
}

export function getFirstSentence(text: Words): string | undefined {
  // Line breaks must become spaces first, because the dot in the next pattern does not match them.
  const clean = trimmed(text).replace(/\s+/g, ' ');
  // A mark ends the sentence only before a space or the end, so "2.5%" stays whole.
  return /^.*?[.!?](?= |$)/.exec(clean)?.[0] ?? (clean || undefined);
}

export function describeResolutionSource(source: Words, rules: Words): string | undefined {
  const isConsensus = /consensus of credible reporting/i.test(rules ?? '');
  return getSourceLabel(source) ?? (isConsensus ? 'Credible-source consensus' : undefined);
}

export function getHandle(person: { displayName?: Words; pseudonym?: Words; wallet?: Words }): string {
  const wallet = trimmed(person.wallet);
  // Six characters and the last four; a wallet of ten or fewer is shown in full.
  const shortWallet = wallet.length > 10 ? `${wallet.slice(0, 6)}…${wallet.slice(-4)}` : wallet;
  return trimmed(person.displayName) || trimmed(person.pseudonym) || shortWallet || 'Anonymous';
}
