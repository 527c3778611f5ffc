import { IS_LOCAL_BACKEND } from './environment';

/**
 * The one rule of what counts as an https address. The sandbox has no certificates, so a build that talks to a backend
 * on this machine also takes http on localhost and its subdomains, with a port.
 */
export function isHttpsUrl(url: string | URL): boolean {
  const { protocol, hostname, port } = parse(url) ?? {};
  if (protocol === 'https:') return true;
  const isLocal = hostname === 'localhost' || hostname?.endsWith('.localhost');
  return IS_LOCAL_BACKEND && protocol === 'http:' && isLocal === true && port !== '';
}

/** An https address on exactly one of these hosts, without a user name or password in it. */
export function isOnTrustedHost(url: string | URL, hosts: readonly string[]): boolean {
  const parsed = parse(url);
  return (
    parsed !== null &&
    isHttpsUrl(parsed) &&
    parsed.username === '' &&
    parsed.password === '' &&
    hosts.includes(parsed.hostname)
  );
}

const parse = (url: string | URL): URL | null => (typeof url === 'string' ? URL.parse(url) : url);
