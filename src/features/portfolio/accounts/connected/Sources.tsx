import { useTranslation } from '@/ui/language';
import { SourceOption } from './SourceOption';

interface SourcesProps {
  /** Polymarket's page is being opened. */
  isExporting: boolean;
  onEmail: () => void;
  onCrypto: () => void;
}

/** The ways to bring in an account, by how the person signs in to it. */
export function Sources({ isExporting, onEmail, onCrypto }: SourcesProps) {
  const { t } = useTranslation();
  return (
    <>
      <SourceOption
        icon="logo-google"
        label={t('connectedAccounts.source.email', 'Email, Google, or social login')}
        detail={t(
          'connectedAccounts.source.emailLine',
          'Open Polymarket’s secure export, then import the key here',
        )}
        disabled={isExporting}
        onPress={onEmail}
        testID="connectedAccounts.add.email"
      />
      <SourceOption
        icon="wallet-outline"
        label={t('connectedAccounts.source.crypto', 'Crypto wallet')}
        detail={t('connectedAccounts.source.cryptoLine', 'Import a seed phrase or private key securely')}
        onPress={onCrypto}
        testID="connectedAccounts.add.crypto"
      />
    </>
  );
}
