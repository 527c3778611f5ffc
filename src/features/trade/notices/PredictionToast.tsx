import {
  describePredictionExecution,
  type PredictionExecutionStatus,
} from '@/core/trading/notices/executionStatus';
import { nameOrderNotice } from '@/core/trading/notices/orderNotices';
import {
  getPredictionToastPresentation,
  type PredictionToastOptions,
} from '@/core/trading/notices/toastPresentation';
import { NativeIcon } from '@/ui/controls/NativeIcon';
import { CustomToast, type CustomToastProps, toastColors } from '@/ui/feedback/CustomToast';
import { dismissToast, showInToastLayer } from '@/ui/feedback/toastLayer';
import { useTranslation } from '@/ui/language';
import { lookOf } from './statusLooks';

const NEUTRAL = '#D4D4D8';
/** What a trade has to say about money is not cut short. */
const MOST_LINES = 6;

interface StatusToastProps extends Pick<CustomToastProps, 'action' | 'onDismiss' | 'maxDescriptionLines'> {
  status: PredictionExecutionStatus;
  title: string;
  detail?: string | null;
}

export function StatusToast({
  status,
  title,
  detail,
  action,
  onDismiss,
  maxDescriptionLines = MOST_LINES,
}: StatusToastProps) {
  const { tone, toastIcon } = lookOf(status);
  const color = tone ? toastColors[tone] : NEUTRAL;
  return (
    <CustomToast
      text={title}
      description={detail ?? undefined}
      icon={<NativeIcon name={toastIcon} size={18} color={color} />}
      accentColor={color}
      isUrgent={status === 'failed'}
      maxLines={MOST_LINES}
      maxDescriptionLines={maxDescriptionLines}
      action={action}
      onDismiss={onDismiss}
    />
  );
}

export function PredictionToast({
  options,
  onDismiss,
}: {
  options: PredictionToastOptions;
  onDismiss?: () => void;
}) {
  const { t } = useTranslation();
  const presentation = getPredictionToastPresentation(options, t);
  if (!presentation) return null;
  const { status, title, detail } = presentation;
  const usual = describePredictionExecution(t)[status];
  return (
    <StatusToast
      status={status}
      title={title || usual.title}
      detail={detail ?? usual.detail}
      onDismiss={onDismiss}
    />
  );
}

const INTERIM = new Set(['trade-matched', 'position-redemption-submitted']);

let shown = 0;

/** What the shell hands to the core. Everybody else calls `showPredictionToast`. */
export function drawPredictionToast(options: PredictionToastOptions, duration: number): void {
  shown += 1;
  const { type, orderId, isInterim = INTERIM.has(type) } = options;
  const id = orderId ? nameOrderNotice(orderId) : `prediction-${shown}`;
  showInToastLayer(<PredictionToast options={options} onDismiss={() => dismissToast(id)} />, {
    id,
    duration,
    position: 'top-center',
    isInterim,
    isNews: INTERIM.has(type),
  });
}
