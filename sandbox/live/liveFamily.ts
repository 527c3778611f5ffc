import type { Json } from '../backend/api.ts';
import type { Sandbox } from '../sandbox.ts';

/** One app on the other end. */
export interface LiveConnection {
  send(message: Json & { type: string }): void;
  /** Runs twice a second while the socket is open. */
  onTick(work: () => void): void;
  onClose(work: () => void): void;
}

/** What a family of messages does for one connection: its answers to what the app sends, by type. */
export type LiveFamily = (
  sandbox: Sandbox,
  connection: LiveConnection,
) => Record<string, (message: Json) => void>;

/** The texts of a list; a wrong or missing list is an empty one. */
export const textsOf = (value: unknown): string[] =>
  Array.isArray(value) ? value.filter((item) => typeof item === 'string') : [];
