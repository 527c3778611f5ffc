import * as v from 'valibot';
import { PositiveWhole } from '@/core/schemas';
import { nuvraTransport } from './NuvraTransport';
import { holdPrivateSubscription } from './privateSubscription';

/** The private message that tells of a record's new revision. */
interface ChangeMessage {
  type: string;
  /** The field with the record's id. */
  idField: string;
  /** With more records than this, all are forgotten: that costs a needless read, no more. */
  mostRemembered: number;
}

/**
 * Calls `onChange` whenever one of the person's records may have moved on: the socket only signals, and the record is
 * read over HTTP. Returns what stops it.
 */
export function observePrivateChanges(
  { type, idField, mostRemembered }: ChangeMessage,
  onChange: () => void,
  onLive: (isLive: boolean) => void,
): () => void {
  const Change = v.object({ [idField]: v.string(), revision: PositiveWhole });
  const revisions = new Map<string, number>();
  const listeners = [
    nuvraTransport.onConnected(() => {
      revisions.clear();
      onChange();
    }),
    nuvraTransport.onDisconnected(() => onLive(false)),
    nuvraTransport.onMessage(['PREDICTION_PURCHASE_AUTH_REQUIRED'], () => onLive(false)),
    nuvraTransport.onMessage(['PREDICTION_PURCHASE_SUBSCRIBED'], () => {
      onLive(true);
      onChange();
    }),
    nuvraTransport.onMessage([type], (message) => {
      if (!v.is(Change, message)) return;
      const id = String(message[idField]);
      if (message.revision <= (revisions.get(id) ?? 0)) return;
      if (revisions.size > mostRemembered) revisions.clear();
      revisions.set(id, message.revision);
      onChange();
    }),
  ];
  const release = holdPrivateSubscription();
  return () => {
    release();
    for (const remove of listeners) remove();
  };
}
