import * as v from 'valibot';
import { FilledText, maybe, plainObject } from '@/core/schemas';
import { BaseService } from '../BaseService';
import { readAccepted, readAnswer } from '../readAnswer';

/** Where a link flow begins: the page to open, and the word that must come back from it. */
const AccountLink = plainObject({ url: maybe(FilledText), state: maybe(FilledText) });
export type AccountLink = v.InferOutput<typeof AccountLink>;

const TelegramLink = plainObject({ deepLink: maybe(FilledText) });
const LinkedDiscord = plainObject({ discord: v.optional(v.unknown()) });
const LinkedX = plainObject({ x: v.optional(v.unknown()) });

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
  async initDiscordLink(request: LinkRequest): Promise<AccountLink> {
    return readAnswer(AccountLink, readAccepted(await this.post('/social/discord/link', request)));
  }

  /** The linked account stands under `discord`. */
  async completeDiscordLink(request: LinkCompletion): Promise<{ discord?: unknown }> {
    return readAnswer(LinkedDiscord, readAccepted(await this.post('/social/discord/complete', request)));
  }

  async initXLink(request: LinkRequest): Promise<AccountLink> {
    return readAnswer(AccountLink, readAccepted(await this.post('/social/x/link', request)));
  }

  /** The linked account stands under `x`. */
  async completeXLink(request: LinkCompletion): Promise<{ x?: unknown }> {
    return readAnswer(LinkedX, readAccepted(await this.post('/social/x/complete', request)));
  }

  /** `deepLink` opens Telegram, where the person confirms. */
  async initTelegramLink(): Promise<v.InferOutput<typeof TelegramLink>> {
    return readAnswer(TelegramLink, readAccepted(await this.post('/telegram/link/generate')));
  }
}
