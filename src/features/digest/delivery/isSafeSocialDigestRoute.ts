const SAFE_ROUTES = [
  /^\/prediction\/[^/?#]+(?:\?edgeConditionId=0x[0-9a-fA-F]{64})?$/,
  /^\/(?:social\/profile|news|chat|sports\/game)\/[^/?#]+$/,
  /^\/portfolio$/,
];

/** Whether an item of a digest may open this: the few screens it tells of, and nothing that leads past them. */
export function isSafeSocialDigestRoute(route: string | null | undefined): boolean {
  if (!route || /:\/\/|\\|\.\.|%2e|[\r\n#]/i.test(route)) return false;
  return SAFE_ROUTES.some((form) => form.test(route));
}
