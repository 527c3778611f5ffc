import { deleteDatabaseAsync, openDatabaseAsync, type SQLiteDatabase } from 'expo-sqlite';
import { parseJson } from '@/core/records';
import { SerialQueue } from '@/platform/SerialQueue';
import { getConversationKey } from './conversationKey';
import type { AssistantConversation } from './conversationState';
import {
  type AssistantConversationSummary,
  MAX_LISTED,
  ownershipMismatch,
  previewOf,
  readMessages,
} from './savedRecords';

export { getAssistantUserHash } from './savedRecords';

/** The conversations that are kept on this phone, in an encrypted database. */

const FILE = 'ask-nuvra.db';

const TABLES = `
  CREATE TABLE IF NOT EXISTS assistant_conversations (
    id TEXT PRIMARY KEY NOT NULL,
    user_hash TEXT NOT NULL,
    title TEXT NOT NULL,
    preview TEXT NOT NULL,
    created_at TEXT NOT NULL,
    updated_at TEXT NOT NULL
  );
  CREATE INDEX IF NOT EXISTS assistant_history ON assistant_conversations (user_hash, updated_at);
  CREATE TABLE IF NOT EXISTS assistant_messages (
    id TEXT NOT NULL,
    conversation_id TEXT NOT NULL REFERENCES assistant_conversations (id) ON DELETE CASCADE,
    ordinal INTEGER NOT NULL,
    payload TEXT NOT NULL,
    PRIMARY KEY (conversation_id, ordinal)
  );
`;

let opened: SQLiteDatabase | undefined;
/** Whatever runs while a transaction is open would become a part of it. */
const queue = new SerialQueue();

const withDatabase = <Result>(work: (database: SQLiteDatabase) => Promise<Result>): Promise<Result> =>
  queue.run(async () => {
    const run = async () => {
      opened ??= await open();
      return await work(opened);
    };
    try {
      return await run();
    } catch (failure) {
      if (!isDamaged(failure)) throw failure;
    }
    // What it held is lost either way, and no order leaves the assistant before its mark is saved here.
    await opened?.closeAsync();
    opened = undefined;
    await removeDatabase();
    return await run();
  });

/** In SQLite's words. It may notice only when it reads the damaged part. */
const isDamaged = (failure: unknown): boolean =>
  /file is not a database|disk image is malformed/.test(String(failure));

async function open(): Promise<SQLiteDatabase> {
  const key = await getConversationKey(removeDatabase);
  // It is the one value that can't be bound.
  if (!/^[0-9a-f]{64}$/.test(key)) throw new Error('The key of the saved conversations is damaged');
  const database = await openDatabaseAsync(FILE);
  try {
    await database.execAsync(`PRAGMA key = "x'${key}'"`);
    // A build without SQLCipher ignores the key, and would store everything in the clear.
    if (!(await database.getFirstAsync('PRAGMA cipher_version'))) throw new Error('SQLCipher is missing');
    await database.execAsync('PRAGMA foreign_keys = ON');
    await database.execAsync(TABLES);
    return database;
  } catch (failure) {
    await database.closeAsync();
    throw failure;
  }
}

async function removeDatabase(): Promise<void> {
  // Only a file that exists can be deleted, and opening makes sure of that.
  await (await openDatabaseAsync(FILE)).closeAsync();
  await deleteDatabaseAsync(FILE);
}

/** The latest ones first. */
export const listAssistantConversations = (userHash: string): Promise<AssistantConversationSummary[]> =>
  withDatabase((database) =>
    database.getAllAsync<AssistantConversationSummary>(
      `SELECT id, title, preview, updated_at AS updatedAt FROM assistant_conversations
        WHERE user_hash = ? ORDER BY updated_at DESC LIMIT ?`,
      userHash,
      MAX_LISTED,
    ),
  );

/** Null when this person has no such conversation. */
export const loadAssistantConversation = (
  userHash: string,
  conversationId: string,
): Promise<AssistantConversation | null> =>
  withDatabase(async (database) => {
    const conversation = await database.getFirstAsync<Omit<AssistantConversation, 'messages'>>(
      `SELECT id, title, created_at AS createdAt, updated_at AS updatedAt FROM assistant_conversations
        WHERE id = ? AND user_hash = ?`,
      conversationId,
      userHash,
    );
    if (!conversation) return null;
    const rows = await database.getAllAsync<{ payload: string }>(
      'SELECT payload FROM assistant_messages WHERE conversation_id = ? ORDER BY ordinal',
      conversationId,
    );
    return { ...conversation, messages: readMessages(rows.map(({ payload }) => parseJson(payload))) };
  });

/** Replaces what was saved of this conversation, all of it or nothing. */
export const saveAssistantConversation = (
  userHash: string,
  conversation: AssistantConversation,
): Promise<void> =>
  withDatabase((database) =>
    database.withTransactionAsync(async () => {
      const { id, title, createdAt, updatedAt, messages } = conversation;
      const saved = await database.getFirstAsync<{ owner: string }>(
        'SELECT user_hash AS owner FROM assistant_conversations WHERE id = ?',
        id,
      );
      if (saved && saved.owner !== userHash) throw ownershipMismatch();
      await database.runAsync(
        `INSERT INTO assistant_conversations (id, user_hash, title, preview, created_at, updated_at)
          VALUES (?, ?, ?, ?, ?, ?)
          ON CONFLICT (id) DO UPDATE
          SET title = excluded.title, preview = excluded.preview, updated_at = excluded.updated_at
          WHERE user_hash = excluded.user_hash`,
        [id, userHash, title, previewOf(conversation), createdAt, updatedAt],
      );
      await database.runAsync(
        `DELETE FROM assistant_messages WHERE conversation_id IN
          (SELECT id FROM assistant_conversations WHERE id = ? AND user_hash = ?)`,
        id,
        userHash,
      );
      for (const [ordinal, message] of messages.entries()) {
        await database.runAsync(
          'INSERT INTO assistant_messages (id, conversation_id, ordinal, payload) VALUES (?, ?, ?, ?)',
          [message.id, id, ordinal, JSON.stringify(message)],
        );
      }
    }),
  );

export const deleteAssistantConversation = (userHash: string, conversationId: string): Promise<void> =>
  withDatabase(async (database) => {
    await database.runAsync(
      'DELETE FROM assistant_conversations WHERE id = ? AND user_hash = ?',
      conversationId,
      userHash,
    );
  });
