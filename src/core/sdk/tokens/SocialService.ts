import { BaseService } from '../BaseService';

/** Where a link flow begins: the page to open, and the word that must come back from it. */
export interface AccountLink {
  url?: string;
  state?: string;
  [field: string]: unknown;
}

interface LinkRequest {
  redirectUri: string;
  appRedirectUri: string;
}

interface LinkCompletion {
  code: string;
  state: string;
  redirectUri: string;
}

/** Links accounts that people hold elsewhere. */
export class SocialService extends BaseService {
  initDiscordLink(request: LinkRequest): Promise<AccountLink> {
    return this.post('/social/discord/link', request);
  }

  /** The linked account stands under `discord`. */
  completeDiscordLink(request: LinkCompletion): Promise<{ discord?: unknown; [field: string]: unknown }> {
    return this.post('/social/discord/complete', request);
  }

  initXLink(request: LinkRequest): Promise<AccountLink> {
    return this.post('/social/x/link', request);
  }

  /** The linked account stands under `x`. */
  completeXLink(request: LinkCompletion): Promise<{ x?: unknown; [field: string]: unknown }> {
    return this.post('/social/x/complete', request);
  }

  /** `deepLink` opens Telegram, where the person confirms. */
  initTelegramLink(): Promise<{ deepLink?: string; [field: string]: unknown }> {
    return this.post('/telegram/link/generate');
  }
}
