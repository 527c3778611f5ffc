// Loaded with the app: the signer itself comes only when there is something to remove.
import { withCrossTabLock } from '@/platform/browserTabs';
import { fastStore } from '@/platform/storage';

/**
 * A key that an import puts on this device is noted here until the import has ended. The app may end first: a phone
 * closes it, or another browser tab signs the person out. The next start then takes the key away.
 */

interface ImportedSigner {
  userId: string;
  signerAddress: string;
}

const NOTE = 'nuvra.unfinished-key:';
const noteOf = ({ userId, signerAddress }: ImportedSigner) =>
  NOTE + JSON.stringify([userId, signerAddress.toLowerCase()]);

/** One import at a time, so that a tab that starts can tell a running one from one that has died. */
export const runKeyImport = <Result>(work: () => Promise<Result>): Promise<Result> =>
  withCrossTabLock('nuvra.key-import', work);

export const noteUnfinishedKey = (signer: ImportedSigner): void => fastStore.set(noteOf(signer), '1');
export const noteFinishedKey = (signer: ImportedSigner): void => fastStore.remove(noteOf(signer));

/** For the start of the app. */
export async function removeUnfinishedKeys(): Promise<void> {
  const notes = fastStore.keys().filter((name) => name.startsWith(NOTE));
  if (notes.length === 0) return;
  await runKeyImport(async () => {
    const { linkedPredictionAccountSigner, markSignerUnavailable } = await import(
      './linkedPredictionAccountSigner'
    );
    for (const note of notes) {
      // Another tab's import has ended well meanwhile.
      if (fastStore.getString(note) === undefined) continue;
      const [userId, signerAddress] = JSON.parse(note.slice(NOTE.length)) as [string, string];
      await linkedPredictionAccountSigner.remove(userId, signerAddress);
      markSignerUnavailable(userId, signerAddress);
      fastStore.remove(note);
    }
  });
}
