import type { EChartsCoreOption } from 'echarts/core';
import { textScale } from '../../core/text-scale.ts';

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
const FONT = { color: 'currentColor', fontFamily: "'Open Sans Variable', sans-serif" };
const LINE = { lineStyle: { color: 'var(--line-color)' } };
/** As strong and as light for every accent, of which it keeps the hue. */
const SLICE = `color-mix(in oklch, ${ACCENT} 0%, oklch(0.66 0.13 none))`;
/** In percent of a full turn. */
const GOLDEN_ANGLE = 38.2;
/** In pixels at the usual text size: what stands beside the bars, the room of a letter and of a line, and the longest name. */
const [SIDES, LETTER, LINE_HEIGHT, LONGEST_NAME] = [40, 7, 13, 110];
const TEXT_SIZE = 12;

/**
 * Slices without a colour of their own turn the accent's hue, so that neighbours differ: the longer way from a hue to
 * itself is a full turn. Browsers of 2024 can't calculate with an accent's hue.
 */
export const colorOf = (type: ChartType, { color }: Figure, place: number): string => {
  if (color || type !== 'pie' || !place) return color ?? ACCENT;
  return `color-mix(in oklch longer hue, ${SLICE}, ${SLICE} ${((place * GOLDEN_ANGLE) % 100).toFixed(1)}%)`;
};

/**
 * The names below the bars stand beside each other, or upright where the box is too narrow for that. Only more bars than
 * lines of text leave some out.
 */
function barNames(figures: readonly Figure[], scale: number) {
  // Short names can consist of wide letters only.
  const width = Math.min(LONGEST_NAME, (Math.max(...figures.map(({ label }) => label.length), 0) + 1) * LETTER);
  const upTo = (room: number) => ({ maxWidth: Math.ceil((SIDES + figures.length * room) * scale) });
  const names = (rotate: number, interval: number | 'auto', room: number) => ({
    grid: { bottom: room * scale },
    xAxis: { axisLabel: { rotate, interval, width: (rotate ? room - 10 : LONGEST_NAME) * scale } },
  });
  const upright = Math.min(width, 80) + 10;
  return [
    { query: upTo(LINE_HEIGHT), option: names(90, 'auto', upright) },
    { query: { minWidth: upTo(LINE_HEIGHT).maxWidth + 1, ...upTo(width + LETTER) }, option: names(90, 0, upright) },
    { option: names(0, 0, 28) },
  ];
}

/** `inWidget`: a box of any size, in which a pie is a ring that needs a legend. */
export function chartOptions(type: ChartType, figures: readonly Figure[], inWidget = false): EChartsCoreOption {
  const data = figures.map((figure, place) => ({
    name: figure.label,
    value: figure.value,
    itemStyle: { color: colorOf(type, figure, place) },
  }));
  const scale = textScale();
  const text = { ...FONT, fontSize: TEXT_SIZE * scale };
  const common = { animation: false, textStyle: text };
  if (type === 'pie') {
    const labelLine = { length: 6, length2: 4 };
    const label = {
      ...text,
      overflow: 'none',
      formatter: ({ percent }: { percent: number }) => `${Math.round(percent)}%`,
    };
    const itemStyle = { borderColor: 'var(--surface-color)', borderWidth: 2 };
    const slices = data.filter(({ value }) => value > 0);
    const shape = inWidget ? { radius: ['52%', '86%'], label: { show: false } } : { radius: '68%', label, labelLine };
    return { ...common, series: [{ type, data: slices, silent: true, itemStyle, ...shape }] };
  }
  const options = {
    ...common,
    grid: { top: 24 * scale, right: 8, bottom: 28 * scale, left: 32 * scale },
    xAxis: {
      type: 'category',
      data: figures.map(({ label }) => label),
      axisLine: LINE,
      axisLabel: { ...text, width: LONGEST_NAME * scale, overflow: 'truncate' },
    },
    yAxis: {
      type: 'value',
      axisLabel: text,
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
        label: { ...text, show: true, position: 'top' },
        labelLayout: { hideOverlap: true },
      },
    ],
  };
  return type === 'bar' ? { ...options, media: barNames(figures, scale) } : options;
}
