import { inject } from '@angular/core';
import type { FieldSpecs } from '../../../domain/records/fields.ts';
import { ConfigurationService } from '../../core/configuration/configuration-service.ts';
import type { FieldName, FormPlace } from '../forms/form-context.ts';
import type { KindField, KindFields, KindLayout } from '../forms/form-declaration.ts';
import type { FormField } from '../forms/form-field.ts';

export interface FieldGroup<T> {
  /** Changes the group's entries, such as a label, `when` or `locked`. */
  readonly fields?: { readonly [name in FieldName<T>]?: Partial<KindField<T>> };
}

export interface WithLookups {
  /** The options of a lookup type, where they are not those of the form's enterprise. */
  readonly lookups?: (type: string) => FormField['options'];
}

export const enterpriseLookups =
  (type: string) =>
  ({ enterprise }: Pick<FormPlace, 'enterprise'>) =>
    inject(ConfigurationService).lookupOptions(type, '', enterprise.enterprise_id);

/** A group's entries with the changes that its user asks for. */
export function groupOf<T>(entries: Readonly<Record<string, Partial<KindField>>>, { fields = {} }: FieldGroup<T>) {
  const changes = fields as Readonly<Record<string, object>>;
  return Object.fromEntries(
    Object.entries(entries).map(([name, entry]) => [name, { ...entry, ...changes[name] }]),
  ) as KindFields<T>;
}

/** A group as the fields of a hand-made form or a dialog, with the limits that a core would give them. */
export const fieldList = (group: KindLayout, specs: FieldSpecs = {}): FormField[] =>
  Object.entries(group).map(([name, entry]) => {
    const { required, min, max } = (specs[name] ?? {}) as { required?: boolean; min?: number; max?: number };
    return { name, required, min, max, ...entry } as FormField;
  });
