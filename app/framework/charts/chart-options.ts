import type { EChartsCoreOption } from 'echarts/core';

export type ChartType = 'bar' | 'pie' | 'line';

/** One bar, slice or point. */
export interface Figure {
  /** Short enough for an axis. */
  readonly label: string;
  readonly value: number;
  /** The legend's line, where it says more than the label. */
  readonly legend?: string;
  /** Any CSS colour; the theme's when not given. */
  readonly color?: string;
}

// The chart is SVG, so the page's colours reach it as CSS and follow a change of theme without a redraw.
const ACCENT = 'var(--accent-color)';
// Labels are measured on a canvas, which needs the font by name.
const TEXT = { color: 'currentColor', fontFamily: "'Open Sans Variable', sans-serif" };
const LINE = { lineStyle: { color: 'var(--line-color)' } };
const GOLDEN_ANGLE = 137.5;

/** Slices without a colour of their own turn the accent's hue, so that neighbours differ. */
export const colorOf = (type: ChartType, { color }: Figure, place: number): string =>
  color ?? (type === 'pie' && place ? `oklch(from ${ACCENT} 0.66 0.13 calc(h + ${place * GOLDEN_ANGLE}))` : ACCENT);

/** `inWidget`: a box of any size. Axis labels are thinned out instead of cut, and a pie is a ring that needs a legend. */
export function chartOptions(type: ChartType, figures: readonly Figure[], inWidget = false): EChartsCoreOption {
  const data = figures.map((figure, place) => ({
    name: figure.label,
    value: figure.value,
    itemStyle: { color: colorOf(type, figure, place) },
  }));
  const common = { animation: false, textStyle: TEXT };
  if (type === 'pie') {
    const labelLine = { length: 6, length2: 4 };
    const label = {
      ...TEXT,
      overflow: 'none',
      formatter: ({ percent }: { percent: number }) => `${Math.round(percent)}%`,
    };
    const itemStyle = { borderColor: 'var(--surface-color)', borderWidth: 2 };
    const slices = data.filter(({ value }) => value > 0);
    const shape = inWidget ? { radius: ['52%', '86%'], label: { show: false } } : { radius: '68%', label, labelLine };
    return { ...common, series: [{ type, data: slices, silent: true, itemStyle, ...shape }] };
  }
  return {
    ...common,
    grid: { top: 24, right: 8, bottom: 28, left: 32 },
    xAxis: {
      type: 'category',
      data: figures.map(({ label }) => label),
      axisLine: LINE,
      axisLabel: {
        ...TEXT,
        ...(figures.length <= 6 && !inWidget && { interval: 0 }),
        width: inWidget ? 120 : Math.max(40, 230 / figures.length),
        overflow: 'truncate',
      },
    },
    yAxis: {
      type: 'value',
      axisLabel: TEXT,
      splitLine: LINE,
      ...(figures.every(({ value }) => Number.isInteger(value)) && { minInterval: 1 }),
    },
    series: [
      {
        type,
        data,
        silent: true,
        barMaxWidth: 56,
        lineStyle: { color: ACCENT },
        label: { ...TEXT, show: true, position: 'top' },
        labelLayout: { hideOverlap: true },
      },
    ],
  };
}
