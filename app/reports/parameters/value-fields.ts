import { inject } from '@angular/core';
import { shownPlainly } from '../../../domain/records/written-number.ts';
import { typeOf, type ParameterType, type QueryParameter } from '../../../domain/reports/parameters.ts';
import { amountSample } from '../../core/amounts.ts';
import { DatesService } from '../../core/dates/dates-service.ts';
import { optionOf, type Option } from '../../framework/controls/option.ts';
import type { FormField } from '../../framework/forms/form-field.ts';

const LONGEST_NUMBER = 10;

/** The control that takes a value of each type of parameter. */
export const VALUE_CONTROLS: Readonly<Record<ParameterType, Pick<FormField, 'control' | 'decimals' | 'min' | 'max'>>> =
  {
    INPUT_TEXT: { control: 'text', max: 240 },
    INPUT_NUMBER: {
      control: 'number',
      decimals: true,
      min: 1 - 10 ** (LONGEST_NUMBER - 1),
      max: 10 ** LONGEST_NUMBER - 1,
    },
    INPUT_EMAIL: { control: 'email', max: 240 },
    DATE: { control: 'date' },
    LIST: { control: 'search' },
  };

/** What a control holds for a stored value. */
export function controlValue(type: ParameterType | undefined, text: string | null | undefined): unknown {
  if (!text) return null;
  return type === 'INPUT_NUMBER' ? Number(text) : type === 'DATE' ? `${text.slice(0, 10)}T00:00:00.000Z` : text;
}

/** What is stored for a control's value: a date as its day, which means the same to every reader. */
export const storedValue = (type: ParameterType | undefined, value: unknown): string =>
  String(value ?? '').slice(0, type === 'DATE' ? 10 : undefined);

/** A stored value as people read it; `name` is that of a list's option. Runs where `inject()` works. */
export function valueText(parameter: Partial<QueryParameter>, value?: string | null, name?: string | null): string {
  const type = typeOf(parameter);
  if (value && type === 'DATE') return inject(DatesService).dbTimezoneFormat(controlValue(type, value) as string);
  if (value && type === 'INPUT_NUMBER') return shownPlainly(value, amountSample());
  return name || value || '';
}

/** A list's options are read in part, so the chosen one may not be among them. */
export const withChosen = (options: readonly Option[], ID?: string | null, NAME?: string | null): readonly Option[] =>
  !ID || optionOf(options, ID) ? options : [{ ID, NAME: NAME || ID }, ...options];
