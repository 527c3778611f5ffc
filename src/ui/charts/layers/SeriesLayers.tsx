/*
 * Composes the layers of a chart of several series, all fed by one model. The stack holds axes,
 * reference lines, strokes, dots, markers and the loading overlay; value names, reference tags and
 * the tooltip are layers of their own, for the caller to place. Stack, names and tags use the same
 * shake transform and so move together, while the tooltip has none. Fades come from shared values
 * in the model and need no render.
 */
import { Group } from '@shopify/react-native-skia';
import type { ReactNode } from 'react';
import { useDerivedValue } from 'react-native-reanimated';
import { ParticlesOverlay } from '../degen/ParticlesOverlay';
import { LABEL_GAP } from '../engine/usePadding';
import { MarkerOverlay } from '../marks/MarkerOverlay';
import { ReferenceLineBody, ReferenceLineTags } from '../marks/ReferenceLineOverlay';
import { referenceLineKeys } from '../marks/referenceLines';
import { PerSeriesTooltipOverlay } from '../scrub/PerSeriesTooltipOverlay';
import type { TooltipConfig } from '../scrub/tooltipConfig';
import { useCrosshairVisibleOpacity } from '../scrub/useCrosshairSeries';
import { XAxisOverlay, YAxisOverlay } from './Axes';
import { ChartLoadingOverlay } from './ChartLoadingOverlay';
import { MultiSeriesDots, MultiSeriesValueLabels } from './MultiSeriesDots';
import { PlotClip, SeriesStroke, ValueLine } from './SeriesStrokes';
import type { LiveChartSeriesModel } from './useChartModel';

interface LayerProps {
  model: LiveChartSeriesModel;
}

/** The strokes of all series. `children` is a shader in place of their colours. */
export function SeriesLines({ model, children }: LayerProps & { children?: ReactNode }) {
  // The id only keeps a stroke's identity across renders. Path, colour and opacity are looked up
  // by index, so `lineStyles` must stand in the same order as the live series.
  return model.lineStyles.map((lineStyle, index) => (
    <SeriesStroke
      key={lineStyle.id}
      index={index}
      engine={model.engine}
      linePaths={model.linePaths}
      lineStyle={lineStyle}
      color={model.lineColors[index]}
      strokeWidth={model.strokeWidth}
      cap={model.lineCap}
      join={model.lineJoin}
    >
      {children}
    </SeriesStroke>
  ));
}

/** The chart itself, bottom to top. `children` are its lines. */
export function SeriesChartStack({ model, children }: LayerProps & { children: ReactNode }) {
  const { engine, plot, reveal, dotCfg, degenCfg, degen, lineColors, yAxisCfg, xAxisCfg, allRefLines } =
    model;
  const refLineKeys = referenceLineKeys(allRefLines);
  // The strokes are inside the clip, which ends 4 past the plot's right edge; dots and particles
  // are outside it, as a ring, glow or pulse around the live end would otherwise be cut off.
  // Reference lines and markers share `overlayScrubFade`, so both recede together under a scrub.
  // The loading overlay comes last and fades against the lines: at a `morphT` of 0.5 each has half
  // its opacity.
  return (
    <Group transform={degen.shakeTransform}>
      {yAxisCfg && (
        <Group opacity={reveal.yAxisOpacity}>
          <YAxisOverlay model={model} config={yAxisCfg} />
        </Group>
      )}
      <Group opacity={model.overlayScrubFade}>
        {allRefLines.map((line, index) => (
          <ReferenceLineBody key={refLineKeys[index]} model={model} line={line} />
        ))}
      </Group>
      <Group opacity={reveal.lineOpacity}>
        {dotCfg.valueLine &&
          model.lineStyles.map(({ id }, index) => (
            <ValueLine key={id} index={index} engine={engine} plot={plot} color={lineColors[index]} />
          ))}
        <PlotClip plot={plot}>{children}</PlotClip>
      </Group>
      {xAxisCfg && <XAxisOverlay model={model} config={xAxisCfg} />}
      <Group opacity={reveal.dotOpacity}>
        {dotCfg.show && (
          <MultiSeriesDots
            engine={engine}
            plot={plot}
            colors={lineColors}
            seriesCount={model.activeSeriesCount}
            dot={dotCfg}
            ringColor={model.palette.badgeOuterBg}
          />
        )}
        {degenCfg && (
          <ParticlesOverlay
            pack={degen.pack}
            packRevision={degen.packRevision}
            colors={degenCfg.colors ?? lineColors}
            opacity={degenCfg.particleOpacity}
          />
        )}
      </Group>
      {model.markers.groups.length > 0 && (
        <Group opacity={model.overlayScrubFade}>
          <MarkerOverlay model={model} />
        </Group>
      )}
      <ChartLoadingOverlay model={model} />
    </Group>
  );
}

/**
 * Beside the stack rather than in it, yet with the dots' own opacity and shake, so that a name
 * never parts from its dot.
 */
export function SeriesValueLabelLayer({ model }: LayerProps) {
  const { dotCfg } = model;
  if (!dotCfg.valueLabel) return null;
  // `room` is what the right padding leaves after the value labels, the dot and the gap. With a
  // padding of 120, a value room of 50 and an outer radius of 6 it is 64 less `LABEL_GAP`. Names
  // start at that same radius plus gap, so a name fitted to `room` ends where the value labels'
  // room begins. A change to one sum needs the same change in the other.
  return (
    <Group transform={model.degen.shakeTransform} opacity={model.reveal.dotOpacity}>
      <MultiSeriesValueLabels
        engine={model.engine}
        plot={model.plot}
        colors={model.lineColors}
        seriesCount={model.activeSeriesCount}
        font={model.fonts.label}
        dotRadius={dotCfg.outerRadius}
        room={model.effectivePadding.right - model.valueRoom - dotCfg.outerRadius - LABEL_GAP}
        spreads={dotCfg.spreadLabels}
      />
    </Group>
  );
}

/** The tags of the reference lines: above the series, while their lines run below. */
export function SeriesRefBadgeLayer({ model }: LayerProps) {
  if (model.allRefLines.length === 0) return null;
  // The same shake and fade as the line bodies in the stack, so that a tag stays on its line and
  // dims with it.
  return (
    <Group transform={model.degen.shakeTransform} opacity={model.overlayScrubFade}>
      <ReferenceLineTags model={model} />
    </Group>
  );
}

export function SeriesTooltipLayer({ model, config }: LayerProps & { config: TooltipConfig }) {
  const { crosshair, plot, scrubCfg } = model;
  const { scrubActive } = crosshair;
  const { alwaysShow } = config;
  // `scrubCfg` may be null when scrubbing is off; the fade settings are then undefined.
  const visible = useCrosshairVisibleOpacity(
    crosshair,
    plot,
    scrubCfg?.crosshairFade,
    scrubCfg?.crosshairFadeDistance,
  );
  const opacity = useDerivedValue(() => {
    'worklet';
    // During a scrub the tooltip follows the crosshair's visibility. At rest it is fully there
    // with `alwaysShow`, as true becomes 1, and otherwise gone.
    return scrubActive.get() ? visible.get() : Number(alwaysShow);
  });
  return (
    <PerSeriesTooltipOverlay
      layout={crosshair.tooltipLayout}
      font={model.fonts.label}
      palette={model.palette}
      config={config}
      seriesCount={model.activeSeriesCount}
      opacity={opacity}
      tooltipBackground={scrubCfg?.tooltipBackground}
      tooltipColor={scrubCfg?.tooltipColor}
      tooltipBorderColor={scrubCfg?.tooltipBorderColor}
    />
  );
}
