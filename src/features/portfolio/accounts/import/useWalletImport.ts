import { getStringAsync, setStringAsync } from 'expo-clipboard';
import { router, useNavigation } from 'expo-router';
import { useEffect, useRef, useState } from 'react';
import { useAuth } from '@/core/auth/AuthProvider';
import { noteOwner } from '@/core/session/owner';
import type { LinkedPredictionAccount } from '@/core/trading/linked/linkedAccountRecords';
import { getLinkedAccountDisplayLabel } from '@/core/trading/linked/linkedAccountStatus';
import { forgetMaterial } from '@/core/trading/linked/signer/signerKeys';
import { showAlert } from '@/platform/alerts';
import { openBrowserSession } from '@/platform/browserSession';
import { haptics } from '@/ui/haptics';
import { useTranslation } from '@/ui/language';
import type { LinkedWallets } from '../connected/useLinkedWallets';
import type { SheetTurns } from '../connected/useSheetTurns';
import { failureText } from '../failures';
import type { ImportMaterial } from '../importedWalletProof';
import { UnknownOutcomeError } from '../lostAnswer';
import { ImportCancelledError, type ImportRun } from './importRun';
import { POLYMARKET_KEY_EXPORT_URL } from './keyExport';

/** "magic" takes the key that Polymarket has exported. */
type ImportMode = 'wallet' | 'magic';

interface ImportForm {
  mode: ImportMode;
  kind: ImportMaterial['kind'];
  /** The account whose key is missing here; none for a new wallet. */
  target?: LinkedPredictionAccount;
  value: string;
  error: string | null;
}

/** Nobody types as many letters at once; a suggestion of the keyboard is a word. */
const FEWEST_PASTED = 16;

const EMPTY: ImportForm = { mode: 'wallet', kind: 'seed_phrase', value: '', error: null };

interface WalletImportOptions {
  userId: string;
  lists: LinkedWallets;
  sheets: SheetTurns;
  returnAfterReimport: boolean;
  /** False while another import or an unlink is running. */
  begin(): boolean;
  end(): void;
  tellSuccess(message: string): void;
  tellError(message: string): void;
}

/** A key must not wait there for the next app that reads what was copied. Something copied since stays. */
async function clearClipboard(imported: string): Promise<void> {
  try {
    if ((await getStringAsync()).trim() === imported) await setStringAsync('');
  } catch {
    // Not allowed: it stays where the person put it.
  }
}

/** The import sheet: what stands in it, and what its buttons do. */
export function useWalletImport({
  userId,
  lists,
  sheets,
  returnAfterReimport,
  begin,
  end,
  tellSuccess,
  tellError,
}: WalletImportOptions) {
  const { t } = useTranslation();
  const { refreshProfile } = useAuth();
  const navigation = useNavigation();
  const [form, setForm] = useState(EMPTY);
  const [isPasting, setPasting] = useState(false);
  const [isExporting, setExporting] = useState(false);
  /** Grows whenever a form is given up, and with it the import and the paste that began there. */
  const generation = useRef(0);
  /** Reading the clipboard shows a notice of the phone's: only after a paste, by our button or the keyboard's. */
  const isPasted = useRef(false);
  const isMounted = useRef(true);
  useEffect(() => {
    isMounted.current = true;
    return () => {
      isMounted.current = false;
      generation.current += 1;
    };
  }, []);

  /** Whatever was typed before is forgotten. */
  function reset(next: Partial<ImportForm> = {}): void {
    generation.current += 1;
    setPasting(false);
    setForm({ ...EMPTY, ...next });
  }
  const change = (changes: Partial<ImportForm>) => setForm((before) => ({ ...before, ...changes }));

  async function start(target?: LinkedPredictionAccount): Promise<void> {
    haptics.sheet();
    // The end of an earlier import sheet forgets its form.
    await sheets.close();
    reset({ target });
    await sheets.show('import');
  }

  async function openMagicImport(target?: LinkedPredictionAccount): Promise<void> {
    if (isExporting) return;
    setExporting(true);
    const owner = noteOwner();
    const asking = sheets.close().then(() => POLYMARKET_KEY_EXPORT_URL);
    const isOpened = await openBrowserSession(asking).then(
      () => true,
      () => false,
    );
    setExporting(false);
    if (!owner.isCurrent() || !isMounted.current) return;
    if (isOpened) {
      reset({ target, mode: 'magic', kind: 'private_key' });
    } else {
      showAlert(
        t('connectedAccounts.export.failedTitle', 'Couldn’t open Polymarket'),
        t(
          'connectedAccounts.export.failedLine',
          'Please try again or import the wallet with its private key.',
        ),
      );
      reset({ target });
    }
    void sheets.show(isOpened || target ? 'import' : 'source');
  }

  async function pasteImportValue(): Promise<void> {
    const noted = generation.current;
    const refused = t(
      'connectedAccounts.import.pasteRefused',
      'Paste access was not allowed. Enter the private key manually.',
    );
    setPasting(true);
    try {
      const value = (await getStringAsync()).trim();
      const { validImportMaterial } = await import('./importMaterial');
      if (generation.current !== noted) return;
      const isWrong = form.mode === 'magic' && !validImportMaterial('private_key', value);
      const wrong = t(
        'connectedAccounts.import.pastedNoKey',
        'The clipboard does not contain a valid EVM private key.',
      );
      isPasted.current = true;
      change({ value, error: value === '' ? refused : isWrong ? wrong : null });
      haptics.select();
    } catch {
      if (generation.current === noted) change({ error: refused });
    }
    if (generation.current === noted) setPasting(false);
  }

  /** Says what the import has done. */
  async function runImport(run: ImportRun, target: LinkedPredictionAccount | undefined): Promise<string> {
    if (target) {
      const { reimportSigner } = await import('./reimportSigner');
      await reimportSigner(run, target);
      return t('connectedAccounts.import.reimported', '{{account}} is ready to trade on this device.', {
        account: getLinkedAccountDisplayLabel(target, lists.accounts, t),
      });
    }
    const { linkWallet } = await import('./linkWallet');
    const count = await linkWallet({ ...run, refreshProfile, onLinked: lists.addWallet });
    if (count === 0) {
      return t(
        'connectedAccounts.import.noAccount',
        'Your wallet is connected. No existing Polymarket account was found.',
      );
    }
    return count === 1
      ? t('connectedAccounts.import.linkedOne', '1 Polymarket account is linked.')
      : t('connectedAccounts.import.linked', '{{count}} Polymarket accounts are linked.', {
          count: String(count),
        });
  }

  async function linkImportedWallet(): Promise<void> {
    if (!begin()) return;
    const noted = generation.current;
    const isWanted = () => generation.current === noted;
    const owner = noteOwner();
    const { kind, value, target } = form;
    let material: ImportMaterial | undefined;
    try {
      const checked = await checkMaterial(kind, value);
      if (typeof checked !== 'string') material = checked.material;
      if (!isWanted()) return;
      if (typeof checked === 'string') return change({ error: checked });
      // From here on the text is only in `material`.
      change({ value: '', error: null });
      const message = await runImport({ ...checked, owner, userId, isWanted }, target);
      if (isPasted.current) void clearClipboard(value.trim());
      isPasted.current = false;
      if (!owner.isCurrent()) return;
      tellSuccess(message);
      haptics.success();
      // The sheet that is up by now may be that of another import.
      if (!isWanted()) return;
      await sheets.close('import');
      const returns = target && returnAfterReimport && isMounted.current && navigation.isFocused();
      if (returns && router.canGoBack()) requestAnimationFrame(() => router.back());
    } catch (error) {
      if (!owner.isCurrent()) return;
      const message = failureText(error, t('connectedAccounts.import.failed', 'The wallet was not linked.'));
      if (isWanted()) change({ error: message });
      else if (!(error instanceof ImportCancelledError)) tellError(message);
      if (error instanceof UnknownOutcomeError) void lists.load();
    } finally {
      if (material) await forgetMaterial(material);
      end();
    }
  }

  /** The material with its address, or what is wrong with the text. */
  async function checkMaterial(kind: ImportMaterial['kind'], text: string) {
    const unusable = t('connectedAccounts.import.unusable', 'That wallet could not be imported.');
    try {
      const { deriveEoaAddress, normalizeImportMaterial, validImportMaterial } = await import(
        './importMaterial'
      );
      if (!validImportMaterial(kind, text)) {
        return kind === 'seed_phrase'
          ? t('connectedAccounts.import.badPhrase', 'Enter a valid recovery phrase.')
          : t('connectedAccounts.import.badKey', 'Enter a valid EVM private key.');
      }
      const material: ImportMaterial = { kind, value: normalizeImportMaterial(kind, text) };
      return { material, signerAddress: await deriveEoaAddress(material) };
    } catch {
      return unusable;
    }
  }

  return {
    ...form,
    isPasting,
    isExporting,
    start,
    openMagicImport,
    pasteImportValue,
    linkImportedWallet,
    setValue(value: string): void {
      if (value.length - form.value.length >= FEWEST_PASTED) isPasted.current = true;
      change({ value, error: null });
    },
    setKind: (kind: ImportMaterial['kind']) => change({ kind, error: null }),
    /** The sheet has gone, and with it what was typed. */
    forget: () => reset(),
  };
}

export type WalletImport = ReturnType<typeof useWalletImport>;
