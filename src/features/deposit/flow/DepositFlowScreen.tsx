import { useLocalSearchParams } from 'expo-router';
import { type ReactNode, useState } from 'react';
import { View } from 'react-native';
import { useAuth } from '@/core/auth/AuthProvider';
import { useFreshReads } from '@/core/query/useFreshReads';
import { useLinkedPredictionAccountStore } from '@/core/trading/linked/linkedAccountStore';
import { openAccountFunding } from '@/features/accounts/accountSheets';
import { goBack } from '@/frame/goBack';
import { leaveFor } from '@/frame/leaveFor';
import { firstParam, type RouteParam } from '@/frame/routeParams';
import { useBackButton } from '@/frame/useBackButton';
import { useIsScreenShown } from '@/frame/useIsScreenShown';
import { useTranslation } from '@/ui/language';
import { BackgroundGradient } from '@/ui/layout/BackgroundGradient';
import { useAppSafeAreaInsets } from '@/ui/layout/safeArea';
import type { DepositDestination } from '../data/depositOptions';
import { useDepositActivity } from '../data/depositQueries';
import { FundingUnavailableError } from '../data/fundingFacade';
import { fundingDepositKeys } from '../fundingDepositKeys';
import { AssetListView } from '../pieces/AssetListView';
import { groupDepositOptions } from '../pieces/assetGroups';
import { DepositHeader } from '../pieces/DepositHeader';
import type { OpenDeposits } from '../receipts/RecentDeposits';
import { ReceiveShortcut } from '../receive/ReceiveShortcut';
import { DepositHistory } from './DepositHistory';
import { DestinationList } from './DestinationList';
import {
  getBalanceLabel,
  getRegionBlockReason,
  readDepositDestination,
  splitDeposits,
} from './depositBalances';
import { NeedsSetup, NoOptions, OptionsFailed, SignInFirst, Waiting } from './FlowNotices';
import { PredictMethods } from './PredictMethods';
import { TransferView } from './TransferView';
import { useAddressDeposit } from './useAddressDeposit';
import { useCashShortcuts } from './useCashShortcuts';

const leave = () => goBack();

/** Whoever came for the sake of a linked account goes on with what has just arrived. */
function goOn(linkedAccountId: string): void {
  const { accounts } = useLinkedPredictionAccountStore.getState();
  const account = accounts.find(({ accountId }) => accountId === linkedAccountId);
  leaveFor(leave, () => account && openAccountFunding(account));
}

/** Adds money to one of the person's balances. */
export function DepositFlowScreen() {
  const { t } = useTranslation();
  const params = useLocalSearchParams<Record<'destination' | 'method' | 'moveTo' | 'receipt', RouteParam>>();
  const destination = readDepositDestination(firstParam(params.destination));
  const { user, isAuthLoading } = useAuth();
  const receiptId = firstParam(params.receipt);
  useFreshReads([fundingDepositKeys.options(user?.id)], useIsScreenShown());
  return (
    <BackgroundGradient testID="funding.deposit.background">
      {user && destination && receiptId ? (
        <Receipt key={`${user.id}:${receiptId}`} destination={destination} receiptId={receiptId} />
      ) : user && destination ? (
        <DepositFlow
          // Nothing of one person's address may outlast them.
          key={`${user.id}:${destination}`}
          destination={destination}
          startsWithTransfer={firstParam(params.method) === 'transfer'}
          onArrived={() => goOn(firstParam(params.moveTo))}
        />
      ) : (
        <Page title={t('deposit.title', 'Add funds')} onBack={leave}>
          {user ? <DestinationList /> : isAuthLoading ? <Waiting /> : <SignInFirst />}
        </Page>
      )}
    </BackgroundGradient>
  );
}

interface PageProps {
  title: string;
  subtitle?: string;
  onBack: () => void;
  children: ReactNode;
}

function Page({ children, ...header }: PageProps) {
  const { top } = useAppSafeAreaInsets();
  return (
    <View style={{ flex: 1 }}>
      <DepositHeader {...header} topInset={top} onClose={leave} />
      {children}
    </View>
  );
}

/** For whoever comes because of a deposit that they have made. */
function Receipt({ destination, receiptId }: { destination: DepositDestination; receiptId: string }) {
  const { t } = useTranslation();
  return (
    <Page title={t('deposit.history.title', 'Deposits')} onBack={leave}>
      <DepositHistory activity={useDepositActivity(destination)} receiptId={receiptId} />
    </Page>
  );
}

interface DepositFlowProps {
  destination: DepositDestination;
  startsWithTransfer: boolean;
  onArrived: () => void;
}

function DepositFlow({ destination, startsWithTransfer, onArrived }: DepositFlowProps) {
  const { t } = useTranslation();
  const flow = useAddressDeposit(destination, startsWithTransfer);
  const activity = useDepositActivity(destination);
  const [isHistoryOpen, setHistoryOpen] = useState(false);
  const [openedReceipt, setOpenedReceipt] = useState<string>();
  const openDeposits: OpenDeposits = (deposit) => {
    setOpenedReceipt(deposit?.id);
    setHistoryOpen(true);
  };
  const { optionsQuery, options, route } = flow;
  const isCash = destination === 'polymarket';
  const shortcuts = useCashShortcuts(flow.openTransfer, isCash && !flow.isTransfer);
  const balance = getBalanceLabel(destination, t);
  const { pending, recent } = splitDeposits(activity.data);

  const canLeaveTransfer = flow.isTransfer && !startsWithTransfer;
  const isInside = isHistoryOpen || canLeaveTransfer;
  const goOneStepBack = () => {
    if (isHistoryOpen) setHistoryOpen(false);
    else if (canLeaveTransfer) flow.leaveTransfer();
    else leave();
  };
  useBackButton(isInside && !flow.picker, goOneStepBack);

  const renderPredictMethods = (regionBlock?: string) => (
    <PredictMethods
      balance={balance}
      regionBlock={regionBlock}
      shortcuts={shortcuts}
      pending={pending}
      recent={recent}
      onRetryRecent={activity.isError ? () => void activity.refetch() : undefined}
      onOpenDeposits={openDeposits}
    />
  );

  const renderTransfer = () => {
    if (flow.needsSetup) return <NeedsSetup />;
    if (optionsQuery.isPending) return <Waiting />;
    if (!optionsQuery.data) {
      const { error, refetch } = optionsQuery;
      // Other failures are told in the words of machines.
      const message = error instanceof FundingUnavailableError ? error.message : undefined;
      return <OptionsFailed message={message} onRetry={() => void refetch()} />;
    }
    // Whoever has an address keeps it, whatever a later list says.
    if (route) {
      return (
        <TransferView
          flow={flow}
          route={route}
          balance={balance}
          pending={pending}
          onOpenDeposits={openDeposits}
          onArrived={onArrived}
        />
      );
    }
    if (options.length === 0) return <NoOptions />;
    if (flow.isTransfer) return <Waiting />;
    return (
      <>
        {destination === 'crypto' && <ReceiveShortcut />}
        <AssetListView
          accountLabel={balance}
          groupedOptions={groupDepositOptions(options)}
          onSelectOption={flow.selectOption}
        />
      </>
    );
  };

  if (isHistoryOpen) {
    return (
      <Page title={t('deposit.history.title', 'Deposits')} onBack={goOneStepBack}>
        <DepositHistory activity={activity} receiptId={openedReceipt} />
      </Page>
    );
  }
  const regionBlock = isCash && !route ? getRegionBlockReason(optionsQuery.error, t) : undefined;
  const showsMethods = isCash && (!flow.isTransfer || regionBlock !== undefined);
  return (
    <Page
      title={showsMethods ? t('deposit.title', 'Add funds') : t('deposit.add.crypto', 'Deposit crypto')}
      subtitle={t('deposit.to', 'To {{balance}}', { balance })}
      onBack={goOneStepBack}
    >
      {showsMethods ? renderPredictMethods(regionBlock) : renderTransfer()}
    </Page>
  );
}
