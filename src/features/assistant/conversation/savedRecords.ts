import { bytesToHex, utf8ToBytes } from '@noble/hashes/utils.js';
import * as v from 'valibot';
import { validItems } from '@/core/schemas';
import { sha256 } from '@/platform/crypto';
import { type AssistantConversation, AssistantMessageSchema } from './conversationState';

/** What both forms of the conversation store have in common. */

/** One row of the history. */
export interface AssistantConversationSummary {
  id: string;
  title: string;
  preview: string;
  /** ISO text. */
  updatedAt: string;
}

export const MAX_LISTED = 50;
const PREVIEW_LENGTH = 180;

/** Conversations are saved under it: the device never tells whose they are. */
export const getAssistantUserHash = async (userId: string): Promise<string> =>
  bytesToHex(sha256(utf8ToBytes(userId)));

export const previewOf = ({ messages }: AssistantConversation): string =>
  messages.at(-1)?.text.slice(0, PREVIEW_LENGTH) ?? '';

/** A damaged message does not cost the others. */
export const readMessages = v.parser(validItems(AssistantMessageSchema));

export const ownershipMismatch = () => new Error('Conversation ownership mismatch');
