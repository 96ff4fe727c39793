import { computed, Directive, ElementRef, inject, input, model } from '@angular/core';
import { TranslateService } from '@ngx-translate/core';
import { canEditLine, canRemoveLine, primaryIn } from '../../../domain/records/line-rules.ts';
import { valueAt } from '../../../domain/records/paths.ts';
import { LoggerService } from '../../core/logger.ts';
import type { Following, FormContext, FormPlace, Mode } from '../forms/form-context.ts';
import type { FormField, Values } from '../forms/form-field.ts';
import { FormStore } from '../forms/form-store.ts';
import { asNewRecord } from '../forms/new-record.ts';
import { FormFields } from '../kinds/form-fields.ts';
import { OUTER_VALUES } from '../references/reference-picker.ts';
import { FieldTexts } from '../views/field-texts.ts';
import { arranged, coreOf, lineFields } from './line-entries.ts';
import type { LineAction, LinesDeclaration } from './lines-declaration.ts';
import { othersLines } from './others-lines.ts';

const MODES: Readonly<Record<LineAction, Mode>> = { ADD: 'create', EDIT: 'edit', DELETE: 'edit', VIEW: 'view' };

/** What the declaration of lines means for their table and for the form of each. */
@Directive()
export abstract class DeclaredLines<L extends object> {
  readonly #fields = inject(FormFields);
  readonly #values = inject(FieldTexts);
  readonly #logger = inject(LoggerService);
  readonly #alone = new FormStore();
  protected readonly texts = inject(TranslateService);
  protected readonly host = inject<ElementRef<HTMLElement>>(ElementRef).nativeElement;

  readonly table = input.required<LinesDeclaration<L>>();
  /** The form that the lines are a part of. */
  readonly form = input<FormStore>(this.#alone);
  readonly entries = model<readonly L[]>([]);
  /** The lines as they are stored, which decide about what may be changed. */
  readonly stored = input<readonly L[]>([]);

  protected readonly core = computed(() => coreOf(this.table()));
  /** In the order in which they are shown. */
  protected readonly lines = computed(() => arranged(this.core(), this.entries()));
  protected readonly most = computed(() => this.form().follow(this.table().most) ?? this.core().max ?? Infinity);

  /** In words, what somebody else has made of the values at these paths; nothing when it is no clash. */
  othersTexts(stored: readonly L[] | undefined, at: readonly string[]): string | undefined {
    const [own, shown] = [this.entries(), this.lines()] as unknown as (readonly Values[])[];
    return othersLines(this.texts, at, {
      own: own!,
      shown: shown!,
      stored: (stored || []) as readonly Values[],
      fields: this.layout('view'),
      textOf: (field, line) => this.textOf(field, line),
      core: this.core(),
    });
  }
  focus(): void {
    this.host.querySelector<HTMLElement>('button')?.focus();
  }

  /** The fields that a mode shows, or only these, in their order. */
  protected layout(mode: Mode, only?: readonly string[]): FormField[] {
    const { core, fields } = this.table();
    const shown = this.#fields.layout({ core, fields }, mode, { only }) as FormField[];
    return only ? only.flatMap((name) => shown.filter((field) => field.name === name)) : shown;
  }
  protected textOf(field: FormField, line: object): string {
    const form = this.form();
    const ofLine = (context: FormContext) =>
      ({ ...context, values: line, record: line, parent: context.values, mode: 'view' }) as unknown as FormContext;
    const { text, isKey } = this.#values.of(field, {
      values: () => line as Values,
      follow: <R>(hook: Following<R>) =>
        typeof hook === 'function' ? form.follow((context) => (hook as (c: FormContext) => R)(ofLine(context))) : hook,
    });
    return isKey ? (this.texts.instant(text) as string) : text;
  }

  /** The form of a line, or of a new one. */
  protected formOf(action: LineAction, others: () => readonly L[], line?: L) {
    const [{ start, reopened, fields }, core, form] = [this.table(), this.core(), this.form()];
    const { flag, isPrimary } = primaryIn(core);
    const outer = form.values();
    const values: Values = {
      ...(line ?? { ...asNewRecord(core), ...form.follow(start) }),
      ...(line && flag && { [flag]: valueAt(line, flag) ?? isPrimary(line) }),
      ...(line && !this.isReadOnly(line) && form.follow((context) => reopened?.(line, context, action))),
      [OUTER_VALUES]: { ...(outer[OUTER_VALUES] as Values), ...outer },
    };
    return {
      layout: lineFields(this.table(), this.layout(MODES[action]), action, others),
      values,
      place: {
        ...form.place(),
        parent: form.values() as never,
        kind: { core, fields },
        record: line as Values | undefined,
        mode: line ? 'edit' : 'create',
      } satisfies Partial<FormPlace>,
    };
  }

  protected isReadOnly(line: L): boolean {
    const { isReadOnly } = this.table();
    return !!isReadOnly && this.form().follow((context) => isReadOnly(line, context));
  }
  protected canEdit(line: L): boolean {
    const stored = this.#storedOf(line);
    return this.table().editable !== false && (!stored || canEditLine(this.core(), stored));
  }
  protected canRemove(line: L): boolean {
    const stored = this.#storedOf(line);
    return !stored || canRemoveLine(this.core(), stored);
  }
  #storedOf(line: L): L | undefined {
    const id = valueAt(line, '_id');
    return id === undefined ? undefined : this.stored().find((one) => valueAt(one, '_id') === id);
  }

  protected async afterRemove(line: L): Promise<void> {
    try {
      const submits = await this.form().follow((context) => this.table().removed?.(line, context));
      if (submits) this.host.closest('form')?.requestSubmit();
    } catch (error) {
      this.#logger.setLoggerError('DeclaredLines', 'removed', error);
    }
  }
}
