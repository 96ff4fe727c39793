import dayjs from 'dayjs';
import customParseFormat from 'dayjs/plugin/customParseFormat.js';
import { STORED_LOCALE } from '../dates/date-text.ts';
import { typeOf, type QueryParameter } from './parameters.ts';

dayjs.extend(customParseFormat);

export type ParameterValue = string | number | null;

/** A parameter of a widget or of a statistic. */
export interface WidgetParameter extends QueryParameter {
  parameter_description?: string;
  param_data_source_display_column?: string;
  param_mandatory?: boolean;
  param_enabled?: boolean;
}

/** A parameter with the value that it has on one dashboard. Of a list, the first two are the name, the others the id. */
export interface PlacedParameter extends WidgetParameter {
  param_value?: ParameterValue;
  param_display_value?: ParameterValue;
  parameter_value?: ParameterValue;
  parameter_display_value?: ParameterValue;
}

const PICKED_DAY = 'DD-MMM-YYYY';

export const pickedDay = (isoText: string): string =>
  dayjs(isoText.slice(0, 10)).locale(STORED_LOCALE).format(PICKED_DAY);

const isDate = (one: WidgetParameter) => typeOf(one) === 'DATE';

/** The enabled parameters with their first values; a mandatory date starts now. */
export const placedParameters = (parameters: readonly WidgetParameter[] = [], now: Date): PlacedParameter[] =>
  parameters
    .filter(({ param_enabled }) => param_enabled)
    .map((one) => {
      const value = isDate(one) && one.param_mandatory ? now.toISOString() : one.default_value;
      return { ...one, param_value: value, parameter_value: value, param_display_value: one.default_value_to_display };
    });

export const withParameterValue = (one: PlacedParameter, value: ParameterValue, name = value): PlacedParameter => ({
  ...one,
  param_value: name,
  param_display_value: name,
  parameter_value: value,
  parameter_display_value: value,
});

export const valueOf = (one: PlacedParameter): ParameterValue => one.parameter_value ?? one.param_value ?? null;

/** A picked day, or the day of a timestamp, as "2026-03-31". Any other text stays. */
export function isoDay(text: string): string {
  const picked = dayjs(text, PICKED_DAY, STORED_LOCALE, true);
  return picked.isValid() ? picked.format('YYYY-MM-DD') : text.replace(/^(\d{4}-\d\d-\d\d)T.*/, '$1');
}

/** What a query is run with: for each enabled parameter the given value, even an empty one, or else its default. */
export const queryValues = (
  parameters: readonly WidgetParameter[] = [],
  given: Readonly<Record<string, string>> = {},
): Record<string, string> =>
  Object.fromEntries(
    parameters
      .filter(({ param_enabled }) => param_enabled)
      .map((one) => {
        const { parameter_name: name, default_value } = one;
        const value = String((Object.hasOwn(given, name) ? given[name] : default_value) ?? '');
        return [name, isDate(one) ? isoDay(value) : value];
      }),
  );
