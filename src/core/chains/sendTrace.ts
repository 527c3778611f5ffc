/** How a transaction can be found later: by its hash, or by its id with the sponsor, who alone knows the hash. */
export type SendTrace = { txHash: string; nonce: number } | { sponsorshipIntentId: string };

/** For whoever keeps a record of what they send. Told before the transaction can leave; when it fails, nothing leaves. */
export type NoteTrace = (trace: SendTrace) => Promise<void>;

/** The same for a record that can be looked up by a name of its own, and only has to say that it may have left. */
export type NoteLeaving = () => Promise<void>;
