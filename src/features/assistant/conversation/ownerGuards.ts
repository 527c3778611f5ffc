/** Whether work for the assistant still belongs to the person who is signed in. Ids are compared as texts. */

interface TokenSources {
  ownerUserId: string | null | undefined;
  sessionUserId: string | null | undefined;
  sessionAccessToken: string | null | undefined;
  sdkAccessToken: string | null | undefined;
}

/** Never another person's token. */
export function assistantAccessTokenForOwner(sources: TokenSources): string | null {
  const { ownerUserId, sessionUserId, sessionAccessToken, sdkAccessToken } = sources;
  if (!ownerUserId || ownerUserId !== sessionUserId) return null;
  return sessionAccessToken || sdkAccessToken || null;
}

export function assistantRenderOwnsUser(
  renderUserId: string | null,
  liveOwnerUserId: string | null | undefined,
): boolean {
  return renderUserId !== null && renderUserId === liveOwnerUserId;
}

interface RenderCredentials {
  renderUserId: string | null;
  liveOwnerUserId: string | null | undefined;
  sessionUserId: string | null | undefined;
  accessToken: string | null | undefined;
}

export function assistantRenderHasCurrentCredentials(render: RenderCredentials): boolean {
  const { renderUserId, liveOwnerUserId, sessionUserId, accessToken } = render;
  return (
    assistantRenderOwnsUser(renderUserId, liveOwnerUserId) &&
    renderUserId === sessionUserId &&
    Boolean(accessToken)
  );
}
