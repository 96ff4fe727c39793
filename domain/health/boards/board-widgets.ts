import type { DashboardWidget } from '../../reports/dashboards/dashboard.ts';
import { valueOf } from '../../reports/parameter-values.ts';
import type { FanMetricKind } from './fan-metric.ts';

/** What happens on a widget. On a dashboard, each is a parameter of that name. */
export interface ClickWidgetInfo {
  wellness_element?: FanMetricKind;
  action?: 'increment' | 'decrement';
  /** The figure that holds the count. */
  updateField?: string;
  audioFile?: string;
  actionClass?: string;
  /** The class of the elements that `actionClass` is put on. */
  actionTag?: string;
  actionStartms?: number;
  actionEndms?: number;
}

export type WidgetFigures = Readonly<Record<string, unknown>>;

/** The names in double braces that a widget's HTML has. */
export const labelsOf = (html: string): string[] => [
  ...new Set([...html.matchAll(/\{\{([^{}]+)\}\}/g)].map(([, label]) => label!.trim())),
];

const TEXTS = ['wellness_element', 'action', 'updateField', 'audioFile', 'actionClass', 'actionTag'];
const TIMES = ['actionStartms', 'actionEndms'];

export function clickInfoOf({ widget_params = [] }: DashboardWidget): ClickWidgetInfo {
  const entries = widget_params.flatMap((one): [string, unknown][] => {
    const [name, value] = [one.parameter_name, valueOf(one)];
    if (value === null || value === '') return [];
    return TEXTS.includes(name) ? [[name, String(value)]] : TIMES.includes(name) ? [[name, Number(value)]] : [];
  });
  return Object.fromEntries(entries);
}

/** Numbers lose their decimals; nothing and zero show as "--". */
function figureText(value: unknown, isPlain: boolean): string {
  const text = String(value ?? '').trim();
  const number = isPlain ? NaN : Math.trunc(Number(text || 0));
  return String(Number.isNaN(number) ? text : number || '') || '--';
}

/** Fills in each label once, escaped. The `plain` ones are never read as numbers. */
export function filledWidget(
  html: string,
  labels: readonly string[],
  figures: WidgetFigures = {},
  plain: readonly string[] = [],
): string {
  const open = new Set(labels.map((label) => label.trim()));
  return html.replace(/\{\{([^{}]+)\}\}/g, (whole, label: string) =>
    open.delete(label)
      ? figureText(Object.hasOwn(figures, label) ? figures[label] : '', plain.includes(label)).replace(
          /[&<>"']/g,
          (sign) => `&#${sign.charCodeAt(0)};`,
        )
      : whole,
  );
}
