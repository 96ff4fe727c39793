import type { TranslateService } from '@ngx-translate/core';
import type { LinesSpec } from '../../../domain/records/fields.ts';
import { areSameLine } from '../../../domain/records/line-rules.ts';
import type { FormField, Values } from '../forms/form-field.ts';

interface OthersLines {
  /** The lines as they are here, and in the order in which they are shown. */
  readonly own: readonly Values[];
  readonly shown: readonly Values[];
  readonly stored: readonly Values[];
  readonly fields: readonly FormField[];
  readonly textOf: (field: FormField, line: Values) => string;
  readonly core: LinesSpec;
}

/**
 * In words, what somebody else has made of the values at these paths; nothing when it is no clash. Lines are named by
 * their places, as their values stand in dialogs.
 */
export function othersLines(
  texts: TranslateService,
  at: readonly string[],
  { own, shown, stored, fields, textOf, core }: OthersLines,
): string | undefined {
  const isSame = (a: Values, b: Values) => (a['_id'] === undefined ? areSameLine(core, a, b) : a['_id'] === b['_id']);
  const told = at.flatMap((path): readonly [text: string, values?: object][] => {
    const [index = '', ...steps] = path.split('.');
    const line = own[Number(index)];
    if (!index || !line) return [['LINES.REMOVED_CHANGED']];
    const place = shown.findIndex((one) => one === line || isSame(line, one)) + 1;
    const other = stored.find((one) => isSame(line, one));
    if (!other) return [['LINES.CHANGED_REMOVED', { place }]];
    const field = fields.find(({ name }) => `${steps.join('.')}.`.startsWith(`${name}.`));
    const value = field && textOf(field, other);
    return field ? [['LINES.CHANGED_TO', { place, field: texts.instant(field.label) as string, value }]] : [];
  });
  const all = [...told, ['LINES.SUBMIT_TO_KEEP'] as const];
  return told.length ? all.map(([text, values]) => texts.instant(text, values) as string).join(' ') : undefined;
}
