import { typeOf } from '../../../domain/reports/parameters.ts';
import { askedParameters, type ReportDefinition } from '../../../domain/reports/report-definition.ts';
import type { SubmittedParameter } from '../../../domain/reports/report-submission.ts';
import { MISSING, NOT_VALID } from '../../../domain/records/rules.ts';
import { Refusal } from '../../engine/http/refusal.ts';

const LONGEST_VALUE = 240;
const isDay = (text: string) => /^\d{4}-\d\d-\d\d$/.test(text) && new Date(text).toJSON()?.slice(0, 10) === text;
const FITS: Readonly<Record<string, (text: string) => boolean>> = {
  INPUT_NUMBER: (text) => Number.isFinite(Number(text)),
  INPUT_EMAIL: (text) => /^[^\s@]+@[^\s@]+$/.test(text),
  DATE: isDay,
};

const textOf = (value: unknown) => (typeof value === 'string' || typeof value === 'number' ? String(value).trim() : '');

/** The definition's parameters with the values that were sent. One that was not sent at all has its default. */
export function submittedParameters(
  definition: ReportDefinition,
  sent: readonly (Partial<SubmittedParameter> | null)[],
): SubmittedParameter[] {
  return askedParameters(definition).map((parameter, place) => {
    const { parameter_name, default_value, default_value_to_display } = parameter;
    const given = sent.find((one) => one?.parameter_name === parameter_name);
    const value = textOf(given ? given.param_value : default_value);
    const fits = value.length <= LONGEST_VALUE && (FITS[typeOf(parameter) ?? '']?.(value) ?? true);
    if (value ? !fits : parameter.is_mandatory)
      throw new Refusal(400, `Not a valid value: ${parameter_name}`, {
        text: value ? NOT_VALID : MISSING,
        field: `parameters.${place}`,
      });
    const name = textOf(given ? given.parameter_display_value : default_value_to_display).slice(0, LONGEST_VALUE);
    return {
      ...parameter,
      report_parameter_id: parameter._id,
      param_value: value,
      parameter_value: value,
      ...(value && typeOf(parameter) === 'LIST' && { parameter_display_value: name }),
    };
  });
}
