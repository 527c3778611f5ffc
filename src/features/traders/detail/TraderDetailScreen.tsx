import { useLocalSearchParams } from 'expo-router';
import { ScrollView, View } from 'react-native';
import { StyleSheet, useUnistyles } from 'react-native-unistyles';
import { firstParam, type RouteParam } from '@/frame/routeParams';
import { useTranslation } from '@/ui/language';
import { ScreenWrapper } from '@/ui/layout/ScreenWrapper';
import { useAppSafeAreaInsets } from '@/ui/layout/safeArea';
import { PublicPolymarketRecordSummary } from '../publicRecord/PublicPolymarketRecordSummary';
import { readQuery } from '../publicRecord/readQuery';
import { shortAddress } from './shortAddress';
import { TraderBar } from './TraderBar';
import { TraderContent } from './TraderContent';
import { TraderNothing } from './TraderNothing';
import { TraderRest } from './TraderRest';
import { TraderSkeleton } from './TraderSkeleton';
import { isKnown, type TraderPage, useTraderPage } from './useTraderPage';

/** The page of a public wallet: who it is, what it made, and what it holds. */
export function TraderDetailScreen() {
  const address = firstParam(useLocalSearchParams<{ address?: RouteParam }>().address);
  return <Trader key={address.toLowerCase()} address={address} />;
}

function Trader({ address }: { address: string }) {
  const page = useTraderPage(address);
  return (
    <ScreenWrapper safeAreaEdges={['top', 'left', 'right']} atmosphere={false} testID="prediction.trader">
      {isKnown(page) ? (
        <TraderContent page={page} />
      ) : page.isLoading ? (
        <TraderSkeleton />
      ) : page.address ? (
        <RecordAlone address={page.address} page={page} />
      ) : (
        <NoTrader />
      )}
    </ScreenWrapper>
  );
}

/** A wallet of which nothing but its public record can be read. */
function RecordAlone({ address, page }: { address: string; page: TraderPage }) {
  const { t } = useTranslation();
  const { bottom } = useAppSafeAreaInsets();
  const { spacing } = useUnistyles().theme;
  const { record, timeframe, setTimeframe, linked, readAgain } = page;
  const shown = readQuery(record);
  const name = shortAddress(address);
  return (
    <>
      <TraderBar
        title={t('trader.record.heading', 'Public Polymarket Record')}
        subtitle={
          linked.hasNoProfile ? t('trader.record.noProfile', '{{name}} · no Nuvra profile', { name }) : name
        }
      />
      <ScrollView
        showsVerticalScrollIndicator={false}
        contentContainerStyle={[styles.content, { paddingBottom: bottom + spacing.xxl }]}
        testID="prediction.trader-record.wallet-only"
      >
        <PublicPolymarketRecordSummary
          timeframe={timeframe}
          onTimeframeChange={setTimeframe}
          {...shown}
          onRetry={() => {
            shown.onRetry();
            readAgain();
          }}
        />
        {/* Where the record has failed as well, one button is enough for both. */}
        {!shown.isError && page.rest && <TraderRest page={page} />}
      </ScrollView>
    </>
  );
}

function NoTrader() {
  const { t } = useTranslation();
  return (
    <>
      <TraderBar title={t('prediction.traderDetail.title', 'Trader')} />
      <View style={styles.centred}>
        <TraderNothing
          size="medium"
          icon="alert-circle-outline"
          title={t('prediction.traderDetail.empty.unavailableTitle', 'Trader unavailable')}
          subtitle={t(
            'prediction.traderDetail.empty.unavailableSubtitle',
            'This link names no wallet. It may be damaged.',
          )}
          testID="prediction.trader.unavailable"
        />
      </View>
    </>
  );
}

const styles = StyleSheet.create((theme) => ({
  centred: { flex: 1, justifyContent: 'center' },
  content: { paddingTop: theme.spacing.lg, paddingHorizontal: theme.layout.pageGutter },
}));
