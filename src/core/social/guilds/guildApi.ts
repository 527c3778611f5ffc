import type { GenericSchema } from 'valibot';
import * as v from 'valibot';
import { guildPaths } from '@/core/backendPaths';
import { requestSocial } from '../socialClient';
import type { SocialRequest } from '../socialRequest';
import {
  GUILD_CONSENT_VERSION,
  Guild,
  GuildBadgeAnswer,
  type GuildBadgeRequest,
  GuildDetail,
  GuildDirectoryPage,
  GuildFeedPage,
  type GuildFields,
  GuildInvite,
  GuildMe,
  type GuildPeriod,
} from './guildRecords';

type Token = string | null | undefined;

/** A failure whose message is meant for the person. */
export class GuildError extends Error {
  override name = 'GuildError';
}

/** What every clan request of somebody who is not signed in fails with, before it is sent. */
export const signInToUseClan = () => new GuildError('Sign in to use your clan');

function withQuery(path: string, query: Record<string, string | null | undefined>): string {
  const given = Object.entries(query).flatMap(([name, value]) =>
    value ? `${name}=${encodeURIComponent(value)}` : [],
  );
  return given.length > 0 ? `${path}?${given.join('&')}` : path;
}

async function read<Answer>(
  schema: GenericSchema<unknown, Answer>,
  path: string,
  token: Token,
  options?: SocialRequest,
): Promise<Answer> {
  return v.parse(schema, await requestSocial(`/api/v1${path}`, token, options));
}

function needToken(token: Token): string {
  if (!token) throw signInToUseClan();
  return token;
}

const readOwn = async <Answer>(
  schema: GenericSchema<unknown, Answer>,
  path: string,
  token: Token,
  signal?: AbortSignal,
) => read(schema, path, needToken(token), { signal });

const write = async (method: string, path: string, token: Token, body?: object) =>
  requestSocial(`/api/v1${path}`, needToken(token), { method, ...(body && { body: JSON.stringify(body) }) });

/** Every operation on clans. Texts call them clans; paths, names and keys say "guild". */
export const guildApi = {
  browse: (cursor?: string | null, signal?: AbortSignal) =>
    read(GuildDirectoryPage, withQuery(guildPaths.directory, { limit: '10', cursor }), null, { signal }),

  badges: async (request: GuildBadgeRequest, signal?: AbortSignal) => {
    const options = { method: 'POST', body: JSON.stringify(request), signal };
    return (await read(GuildBadgeAnswer, guildPaths.badges, null, options)).badges;
  },

  feed: (token: Token, guildId: string, cursor?: string | null, signal?: AbortSignal) =>
    read(GuildFeedPage, withQuery(guildPaths.feed(guildId), { limit: '10', cursor }), token, { signal }),

  me: (token: Token, signal?: AbortSignal, inviteCursor?: string | null) =>
    readOwn(GuildMe, withQuery(guildPaths.me, { inviteCursor }), token, signal),

  publicGuild: (guildId: string, period: GuildPeriod, signal?: AbortSignal) =>
    read(GuildDetail, withQuery(guildPaths.publicGuild(guildId), { period }), null, { signal }),

  memberGuild: (
    token: Token,
    guildId: string,
    period: GuildPeriod,
    signal?: AbortSignal,
    inviteCursor?: string | null,
  ) => readOwn(GuildDetail, withQuery(guildPaths.guild(guildId), { period, inviteCursor }), token, signal),

  /** Keep one key for one clan: a repeated creation then finds the first one instead of founding another. */
  create: async (token: Token, fields: GuildFields, idempotencyKey: string) => {
    const body = { ...fields, idempotencyKey, consentVersion: GUILD_CONSENT_VERSION };
    return v.parse(Guild, await write('POST', guildPaths.guilds, token, body));
  },

  edit: (token: Token, guildId: string, changes: Partial<GuildFields>) =>
    write('PATCH', guildPaths.guild(guildId), token, changes),

  invite: (token: Token, guildId: string, username: string) =>
    write('POST', guildPaths.invites(guildId), token, { username }),

  getInvite: (token: Token, inviteId: string, signal?: AbortSignal) =>
    readOwn(GuildInvite, guildPaths.invite(inviteId), token, signal),

  respond: (token: Token, inviteId: string, response: 'accept' | 'decline') =>
    write('POST', guildPaths.response(inviteId), token, {
      response,
      ...(response === 'accept' && { consentVersion: GUILD_CONSENT_VERSION }),
    }),

  revoke: (token: Token, inviteId: string) => write('DELETE', guildPaths.invite(inviteId), token),

  leave: (token: Token, guildId: string) => write('POST', guildPaths.leave(guildId), token, {}),

  remove: (token: Token, guildId: string, userId: string) =>
    write('DELETE', guildPaths.member(guildId, userId), token),

  transfer: (token: Token, guildId: string, userId: string) =>
    write('POST', guildPaths.transfer(guildId), token, { userId }),

  archive: (token: Token, guildId: string) => write('POST', guildPaths.archive(guildId), token, {}),
};

/** The backend has switched clans off. */
export const isGuildsDisabledError = (error: unknown): boolean =>
  error instanceof Error && error.message === 'GUILDS_DISABLED';
