import type { GenericSchema } from 'valibot';
import { getAccessToken, onUnauthorized } from '@/core/session';
import { BaseService, type RequestOptions } from './BaseService';
import { API_TIMEOUT, SERVER_URL } from './environment';
import { readAnswer } from './readAnswer';

const getConfig = () => ({ baseUrl: SERVER_URL, timeout: API_TIMEOUT });
const asPerson = new BaseService({ getConfig, getAccessToken, refreshAccessToken: onUnauthorized });
const asAnybody = new BaseService({ getConfig, getAccessToken: async () => null });

interface Question extends Pick<RequestOptions, 'method' | 'params'> {
  body?: object;
  /** Everybody gets the same answer: no token goes along. */
  isPublic?: boolean;
}

/** One answer of the backend, read by its schema. Every failure is a `NuvraError`. */
export async function askBackend<Answer>(
  schema: GenericSchema<unknown, Answer>,
  path: string,
  { isPublic = false, body, ...options }: Question = {},
): Promise<Answer> {
  const request = { ...options, body: body && JSON.stringify(body) };
  return readAnswer(schema, await (isPublic ? asAnybody : asPerson).handleRequest(path, request));
}
