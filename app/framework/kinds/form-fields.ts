import { inject, Injectable } from '@angular/core';
import type { FieldSpec } from '../../../domain/records/fields.ts';
import { ConfigurationService } from '../../core/configuration/configuration-service.ts';
import { RecordLookups } from '../../core/records/record-lookups.ts';
import type { ControlKind, FormField } from '../forms/form-field.ts';
import type { Kind, KindField, Mode } from './kind.ts';

const TEXT_CONTROLS: Readonly<Record<string, ControlKind>> = { email: 'email', url: 'url', digits: 'digits' };
/** Longer texts are written in an area. */
const LONG = 400;

function controlOf(spec: FieldSpec | undefined): ControlKind {
  switch (spec?.kind) {
    case 'text':
      return TEXT_CONTROLS[spec.format ?? ''] ?? ((spec.max ?? 0) > LONG ? 'textarea' : 'text');
    case 'number':
    case 'date':
    case 'datetime':
    case 'file':
    case 'image':
      return spec.kind;
    case 'flag':
      return 'check';
    case 'lookup':
      return spec.many ? 'multi' : 'select';
    case 'reference':
      return spec.many ? 'multi' : 'search';
    case 'secret':
      return 'password';
    default:
      return 'text';
  }
}

/** Makes the form control of a record's field from what both sides know about it. */
@Injectable({ providedIn: 'root' })
export class FormFields {
  readonly #configuration = inject(ConfigurationService);
  readonly #lookups = inject(RecordLookups);

  of<T>(kind: Kind<T>, name: string, field: KindField, mode: Mode): FormField {
    const spec = (kind.core.fields as Readonly<Record<string, FieldSpec | undefined>> | undefined)?.[name];
    const { in: _in, fixed, view: _view, section: _section, pick, ...own } = field;
    const bounds = spec && 'max' in spec ? { min: spec.min, max: spec.max } : {};
    return {
      name,
      control: controlOf(spec),
      required: spec?.required,
      ...bounds,
      ...(spec && 'part' in spec && { fileName: spec.name, subject: kind.core.display }),
      options: this.#options(spec),
      ...(mode === 'create' && { pick }),
      ...own,
      ...(fixed?.includes(mode) && { locked: true }),
    };
  }

  #options(spec: FieldSpec | undefined): FormField['options'] {
    if (spec?.kind === 'lookup') return () => this.#configuration.lookupOptions(spec.type);
    if (spec?.kind === 'reference')
      return () => this.#lookups.getObjectName(spec.to, '', '', this.#lookups.getSelcetedEnterpriseObj().enterprise_id);
    return undefined;
  }
}
