import { useLocalSearchParams } from 'expo-router';
import { useEffect } from 'react';
import type { StyleProp, ViewStyle } from 'react-native';
import { closeActionModalRoute } from '@/features/trade/closeActionModalRoute';
import { firstParam, type RouteParam } from '@/frame/routeParams';
import { Button } from '@/ui/controls/Button';
import { useTranslation } from '@/ui/language';
import { ScreenWrapper } from '@/ui/layout/ScreenWrapper';
import { Text } from '@/ui/text/Text';

export const getRouteModalId = (param?: RouteParam): string | undefined => firstParam(param) || undefined;

const shownModals = new Set<string>();

/** The id of the modal that the route shows. Its payload goes when the route does, or shows another one. */
export function useRouteModal(clearPayload: (modalId: string) => void): string | undefined {
  const modalId = getRouteModalId(useLocalSearchParams<{ modalId?: RouteParam }>().modalId);
  useEffect(() => {
    if (!modalId) return;
    shownModals.add(modalId);
    return () => {
      shownModals.delete(modalId);
      // A view that is built anew, as for another language, is right back: that keeps the payload.
      setTimeout(() => {
        if (!shownModals.has(modalId)) clearPayload(modalId);
      });
    };
  }, [modalId, clearPayload]);
  return modalId;
}

interface ActionModalExpiredStateProps {
  title: string;
  message: string;
  buttonLabel?: string;
  onClose?: () => void;
  style?: StyleProp<ViewStyle>;
}

/** Stands where a modal would be whose payload is gone, such as after a restart. */
export function ActionModalExpiredState({
  title,
  message,
  buttonLabel,
  onClose,
  style,
}: ActionModalExpiredStateProps) {
  const { t } = useTranslation();
  return (
    <ScreenWrapper contentStyle={style} testID="actionModal.expired">
      <Text variant="h2" fontWeight="bold" align="center" role="heading" aria-level={2}>
        {title}
      </Text>
      <Text variant="body" color="secondary" align="center">
        {message}
      </Text>
      <Button
        variant="secondary"
        size="large"
        onPress={() => (onClose ? onClose() : closeActionModalRoute())}
        testID="actionModal.expired.close"
      >
        {buttonLabel ?? t('common.close', 'Close')}
      </Button>
    </ScreenWrapper>
  );
}
