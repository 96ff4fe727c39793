import { inject, Injectable } from '@angular/core';
import { TranslateService } from '@ngx-translate/core';
import { isFixed } from '../../../domain/records/declared-names.ts';
import type { FieldSpec } from '../../../domain/records/fields.ts';
import type { AnyCore } from '../../../domain/records/record-core.ts';
import { choicesOf, isRequired, writeOf } from '../../../domain/records/rules.ts';
import { ConfigurationService } from '../../core/configuration/configuration-service.ts';
import type { Mode } from '../forms/form-context.ts';
import type { FormDeclaration, KindEntry, KindField } from '../forms/form-declaration.ts';
import type { ControlKind, FormField, ViewField } from '../forms/form-field.ts';
import { lazyControlOf } from '../forms/lazy-controls.ts';
import type { Layout } from '../forms/layout.ts';
import { cascadesFrom } from '../references/reference-choices.ts';
import { EmptyChoices } from '../references/empty-choices.ts';
import { type Keyed, ReferencePicker } from '../references/reference-picker.ts';

/** A record's core, or the `lines()` of one. */
type Described = Partial<Pick<AnyCore, 'fields' | 'rules' | 'decided' | 'display'>> & Keyed;

/** A kind, or a page of settings, whose values have no collection of their own. */
export interface LaidOut {
  readonly core?: Described;
  readonly fields: object;
}
type Entries = Readonly<Record<string, KindEntry>>;

const TEXT_CONTROLS: Readonly<Record<string, ControlKind>> = {
  email: 'email',
  url: 'url',
  digits: 'digits',
  phone: 'phone',
  color: 'color',
};
const TEXTS = new Set<FormField['control']>(['text', 'textarea', ...Object.values(TEXT_CONTROLS)]);
/** Longer texts are written in an area. */
const LONG = 400;

function controlOf(spec: FieldSpec | undefined): ControlKind {
  if (choicesOf(spec)) return 'select';
  switch (spec?.kind) {
    case 'text':
      return TEXT_CONTROLS[spec.format ?? ''] ?? ((spec.max ?? 0) > LONG ? 'textarea' : 'text');
    case 'number':
      return spec.format ?? 'number';
    case 'date':
    case 'datetime':
    case 'richtext':
    case 'secret':
      return spec.kind;
    case 'file':
    case 'image':
      return spec.many ? 'files' : spec.kind;
    case 'flag':
      return 'check';
    case 'lookup':
      return spec.many ? 'multi' : 'select';
    case 'reference':
      return spec.many ? 'multi' : 'search';
    default:
      return 'text';
  }
}

const VALUED = new Set<FormField['control']>(['number', 'amount']);

/** A text's bounds count its characters, and a number's are values: they say nothing to a control of the other sort. */
function boundsFor(control: FormField['control'], spec: FieldSpec | undefined): Pick<FormField, 'min' | 'max'> {
  const { min, max } = { ...spec } as { min?: number; max?: number };
  return (spec?.kind === 'text' && VALUED.has(control)) || (spec?.kind === 'number' && TEXTS.has(control))
    ? {}
    : { min, max };
}

/** Controls that read better than a plain text, and the formats in which the values of others read. */
const SELF_READING = new Set<FormField['control']>(['checks', 'color', 'flags']);
const VIEW_FORMATS = new Map<FormField['control'], ViewField['format']>([
  ['richtext', 'markup'],
  ['duration', 'duration'],
  ['secret', 'secret'],
]);

/** A view shows what is stored: only values of the page's own are still derived there. */
function toRead({ options, derive, check: _check, ...field }: FormField): FormField {
  const readsItself = !!lazyControlOf(field.control) && (field.readsItself ?? SELF_READING.has(field.control));
  const format = VIEW_FORMATS.get(field.control);
  return {
    ...field,
    ...(readsItself ? { options } : { control: 'shown' }),
    ...(format && { view: { format, ...field.view } }),
    wide: field.wide ?? ['textarea', 'richtext', 'flags'].includes(String(field.control)),
    locked: true,
    ...(field.name.startsWith('$') && { derive }),
  };
}

/** What the core says of a field, asked whenever the form changes. For a page's own field that stands in for that one. */
export const requiredAs =
  ({ fields }: Described, name: string) =>
  ({ values, record, mode }: { values: object; record?: object; mode: Mode }): boolean =>
    isRequired(fields?.[name], values, writeOf(values, new Date(), mode === 'edit' ? record : undefined));

/** Makes the form control of a record's field from what both sides know about it. */
@Injectable({ providedIn: 'root' })
export class FormFields {
  readonly #configuration = inject(ConfigurationService);
  readonly #picker = inject(ReferencePicker);
  readonly #empty = inject(EmptyChoices);
  readonly #texts = inject(TranslateService);

  /** The entries of one page in their order, with the changes that its form declares. */
  layout({ core, fields }: LaidOut, mode: Mode, form: Pick<FormDeclaration, 'only' | 'fields' | 'reads'> = {}): Layout {
    const [declared, changed] = [fields as Entries, (form.fields ?? {}) as Entries];
    const modeOf = (name: string): Mode => (form.reads && !(name in changed) ? 'view' : mode);
    const isShown = (name: string) =>
      name in changed || (form.only ? form.only.includes(name) : (declared[name]!.in?.includes(modeOf(name)) ?? true));
    return Object.keys({ ...declared, ...changed })
      .filter(isShown)
      .map((name) => {
        const { in: _in, ...entry } = { ...declared[name], ...changed[name] } as KindEntry;
        return 'part' in entry || 'block' in entry ? { ...entry, name } : this.of(core, name, entry, modeOf(name));
      });
  }

  of(core: Described | undefined, name: string, field: KindField, mode: Mode): FormField {
    const spec = core?.fields?.[name];
    const { in: _in, fixed, pick, ...own } = field;
    const control = own.control ?? controlOf(spec);
    const { decimals } = { ...spec } as Pick<FormField, 'decimals'>;
    const choices = choicesOf(spec);
    const picker = spec?.kind === 'reference' && mode !== 'view' ? this.#picker.field(spec, own, core, name) : {};
    const made: FormField = {
      name,
      spec,
      control,
      required: typeof spec?.required === 'function' ? requiredAs(core!, name) : spec?.required,
      ...boundsFor(control, spec),
      decimals,
      ...(spec && 'part' in spec && { fileName: spec.name, subject: core?.display, readsItself: !!spec.many }),
      ...(spec?.kind === 'lookup' && {
        options: ({ enterprise }) => this.#configuration.lookupOptions(spec.type, '', enterprise.enterprise_id),
      }),
      ...(choices && {
        options: () =>
          Object.entries(choices).map(([value, text]) => ({
            ID: spec?.kind === 'number' ? Number(value) : value,
            NAME: this.#texts.instant(text) as string,
          })),
      }),
      ...picker,
      ...(spec?.kind === 'reference' &&
        (spec.required || own.required) &&
        !spec.within && { missing: () => this.#empty.textFor(spec.to) }),
      ...(mode === 'create' && { pick }),
      ...own,
      ...(picker.options && { options: picker.options }),
      clears: [...cascadesFrom(core?.fields ?? {}, name), ...(own.clears ?? [])],
      ...(picker.dependsOn?.length && { dependsOn: [...picker.dependsOn, ...(own.dependsOn ?? [])] }),
      ...((fixed?.includes(mode) || (mode === 'edit' && isFixed(core?.fields ?? {}, name))) && { locked: true }),
    };
    return mode === 'view' ? toRead(made) : made;
  }
}
