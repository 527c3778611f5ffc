import { useEffect, useRef, useState } from 'react';
import { type SharedValue, useSharedValue } from 'react-native-reanimated';
import type { ChartSeries } from '../chartData';
import type { LiveChartSeriesProps } from '../chartProps';
import { changePoints, findPointsChange } from '../engine/pointsChange';

/** What the legend switched a series to, and what the caller's list said of it at that moment. */
type Toggles = Map<string, { visible: boolean; stated: boolean | undefined }>;

/** Fresh data keeps what the legend has switched, until the caller itself says something else. */
function withToggles(list: readonly ChartSeries[], toggles: Toggles): ChartSeries[] {
  return list.map((series) => {
    const toggle = toggles.get(series.id);
    if (toggle && toggle.stated === series.visible) return { ...series, visible: toggle.visible };
    toggles.delete(series.id);
    return series;
  });
}

const NO_SERIES: readonly ChartSeries[] = [];

const isList = (given: LiveChartSeriesProps['series']): given is readonly ChartSeries[] =>
  Array.isArray(given);

/** The series as a UI-thread value: the caller's own, or one that follows the caller's plain list. */
export function useSeriesValue(given: LiveChartSeriesProps['series']) {
  const list = isList(given) ? given : undefined;
  const own = useSharedValue<ChartSeries[]>(list ? [...list] : []);
  const [toggles] = useState<Toggles>(() => new Map());
  const sent = useRef(list ?? NO_SERIES);
  useEffect(() => {
    if (!list) return;
    const changes = withToggles(list, toggles).map(({ data, ...line }) => {
      const before = sent.current.find(({ id }) => id === line.id);
      return { line, points: findPointsChange(before?.data ?? [], data) };
    });
    sent.current = list;
    own.modify((series) => {
      'worklet';
      return changes.map(({ line, points }) => {
        const before = series.find(({ id }) => id === line.id);
        return { ...line, data: changePoints(before ? before.data : [], points) };
      });
    });
  }, [own, list, toggles]);

  const series: SharedValue<ChartSeries[]> = isList(given) ? own : given;
  const rememberToggle = (id: string, visible: boolean) => {
    toggles.set(id, { visible, stated: list?.find((one) => one.id === id)?.visible });
  };
  return { series, rememberToggle };
}
