import { computed, DestroyRef, inject, type Signal, signal } from '@angular/core';
import { Router } from '@angular/router';
import { TranslateService } from '@ngx-translate/core';
import { decidedChanges } from '../../../domain/records/decided.ts';
import { valueAt } from '../../../domain/records/paths.ts';
import type { EnterpriseRef, StoredRecord } from '../../../domain/records/references.ts';
import { isOther, isUnchanged } from '../../../domain/records/rules.ts';
import { Analytics } from '../../core/analytics.ts';
import { Dialogs } from '../../core/dialogs/dialogs.ts';
import { LoggerService } from '../../core/logger.ts';
import { PageNavigation } from '../../core/navigation/page-navigation.ts';
import { parseApiError } from '../../core/rest/api-error.ts';
import { Collections } from '../../core/rest/collections.ts';
import { mayEdit } from '../actions/offers.ts';
import { FormFields } from '../kinds/form-fields.ts';
import type { PageContext } from '../kinds/kind.ts';
import { labelIn } from '../kinds/label-in.ts';
import { bodyOf } from './form-body.ts';
import type { FormDeclaration, FormVariant, SubmitButton } from './form-declaration.ts';
import type { Values } from './form-field.ts';
import { FormStore, withValue } from './form-store.ts';
import { loadAhead } from './lazy-controls.ts';
import { asNewRecord } from './new-record.ts';

type Stored = StoredRecord & Values;

const MODES = {
  create: { label: 'COMMON_BUTTONS.BUTTON_CREATE', toast: 'TOAST_SUCCESS_CREATE', operation: 'createRecord' },
  edit: { label: 'COMMON_BUTTONS.BUTTON_EDIT', toast: 'TOAST_SUCCESS_EDIT', operation: 'updateRecord' },
} as const;
const SUBMIT: readonly SubmitButton[] = [{ label: 'COMMON_BUTTONS.BUTTON_SUBMIT' }];

/** Which of a kind's forms, over which record. */
export interface WantedForm {
  readonly context: PageContext<StoredRecord>;
  readonly mode: 'create' | 'edit';
  readonly variant?: string;
  readonly id?: string;
}

/** A kind's create or edit form, or one of its variants, without a template. Make it where `inject()` works. */
export class RecordForm {
  readonly #wanted: Signal<WantedForm>;
  readonly #router = inject(Router);
  readonly #collections = inject(Collections);
  readonly #fields = inject(FormFields);
  readonly #navigation = inject(PageNavigation);
  readonly #logger = inject(LoggerService);
  readonly #analytics = inject(Analytics);
  readonly #texts = inject(TranslateService);
  readonly #dialogs = inject(Dialogs);
  readonly #page = inject(DestroyRef);
  /** The record that this form has made already; what failed after that must not make a second one. */
  #created?: Stored;
  /** The `updatedAt` of the record as it was read. */
  #seen?: string;
  /** The person wants the new record in place of the one that was there already. */
  #replaces = false;

  readonly record = signal<Stored | undefined>(undefined);
  readonly form: FormStore = new FormStore({}, () => {
    const { context, mode, variant } = this.#wanted();
    const { parent, kind } = context;
    const record = this.record();
    // A copy names the people and places of its model, so it belongs to the same enterprise.
    const owner = mode === 'create' && (record?.['enterprise'] as EnterpriseRef | undefined);
    // An action has rules of its own.
    return {
      parent,
      enterprise: owner || context.enterprise,
      mode,
      variant,
      record,
      kind: this.#declaration().action ? { ...kind, core: undefined } : kind,
    };
  });
  readonly #declaration = computed((): Partial<FormVariant> => {
    const { context, mode, variant } = this.#wanted();
    const plain = (context.kind[mode] ?? {}) as FormDeclaration;
    const own = variant && (context.kind.variants?.[variant] as FormVariant | undefined);
    return own ? { ...plain, start: undefined, track: undefined, ...own } : plain;
  });
  readonly #buttons = computed(() =>
    (this.#declaration().buttons ?? SUBMIT).filter(({ when }) => this.form.follow(when) ?? true),
  );
  readonly buttonLabels = computed(() => this.#buttons().map(({ label }) => label));
  readonly cancelLabel = computed(() => this.#declaration().cancelLabel ?? 'COMMON_BUTTONS.BUTTON_CANCEL');
  readonly layout = computed(() =>
    this.#fields.layout(this.#wanted().context.kind, this.#wanted().mode, this.#declaration()),
  );
  /** What the form does, and the record's name: the last words of a title. */
  readonly label = computed(() => this.#declaration().label ?? MODES[this.#wanted().mode].label);
  readonly name = computed(() => {
    const record = this.record();
    return record && this.form.follow(() => this.#declaration().title?.(record));
  });

  /** Says that people have decided about the record, and what a change does to that. */
  readonly decided = computed(() => {
    const { context, mode } = this.#wanted();
    const [{ decided }, record] = [context.kind.core, this.record()];
    if (mode !== 'edit' || this.#declaration().action || !record || !decided?.made(record)) return '';
    const shown = new Set(this.layout().map(({ name }) => name.split('.')[0]!));
    const fields = this.#labels(decided.about.filter((name) => shown.has(name)));
    return (
      fields && this.#texts.instant(decided.reopen ? 'FORMS.DECIDED' : (decided.reason ?? 'FORMS.SETTLED'), { fields })
    );
  });

  /** An address opens the form of any record, which the server might then refuse to change. */
  readonly isClosed = computed(() => {
    const [{ mode, variant, context }, record] = [this.#wanted(), this.record()];
    return mode === 'edit' && !variant && !!record && !this.form.follow(() => mayEdit(record, context));
  });

  constructor(wanted: Signal<WantedForm>) {
    this.#wanted = wanted;
  }

  async load(): Promise<void> {
    const { track } = this.#declaration();
    if (track) this.#analytics.trackView(track);
    loadAhead(this.layout(), this.#wanted().mode);
    try {
      const values = await this.#read();
      this.#created = undefined;
      this.form.load(values);
    } catch (error) {
      this.#logger.setLoggerError(this.#source(), 'getRecordById', error);
      this.record.set(undefined);
      throw error;
    }
  }

  /**
   * Looks whether the person may still open the record of an open form, and fails if not. What they type meanwhile stays, and
   * without a connection so does the form.
   */
  async followAccess(): Promise<void> {
    const [record, seen] = [this.record(), this.#seen];
    const stay = () => {
      this.record.set(record);
      this.#seen = seen;
    };
    try {
      const values = await this.#read();
      if (this.form.hasInput()) stay();
      else if (this.#seen !== seen) this.form.load(values);
    } catch (error) {
      if (![403, 404].includes(parseApiError(error).status)) return stay();
      if (!this.form.hasInput()) throw error;
    }
  }

  /** Reads the record, if there is one, and gives the values with which the form starts. */
  async #read(): Promise<Values> {
    const { context, mode, variant, id } = this.#wanted();
    const { core } = context.kind;
    const query = [['enterprise.enterprise_id', context.enterprise.enterprise_id]] as const;
    const record = mode === 'edit' || variant ? await this.#collections.of(core).get(id!, query, true) : undefined;
    this.record.set(record as Stored | undefined);
    this.#seen = (record as Stored | undefined)?.updatedAt;
    const values =
      mode === 'edit' ? { ...asNewRecord(core), ...record } : { ...asNewRecord(core, record), ...context.parentValues };
    const started = await this.form.follow((given) => this.#declaration().start?.({ ...given, values }));
    return { ...values, ...started };
  }

  /** Whether the person decides about what the form shows, be it by a status that they choose in it. */
  #decides(): boolean {
    const { action, decides } = this.#declaration();
    const [{ decided }, before] = [this.#wanted().context.kind.core, this.record()];
    const isMade = !!decided && !!before && !decided.made(before) && decided.made(this.form.values());
    return !!action || !!this.form.follow(decides) || isMade;
  }

  async #renew(): Promise<boolean> {
    if (this.#wanted().mode === 'create' && !this.#created)
      return (this.#replaces = await this.#dialogs.confirm('FORMS.REPLACES'));
    const [seen, before, isDecision] = [this.#seen, this.record(), this.#decides()];
    const values = await this.#read();
    if (this.isClosed()) {
      this.form.error.set('FORMS.CLOSED');
      return false;
    }
    const isTaken = await this.form.renew(values);
    // Nobody approves what they haven't seen.
    if (isTaken && isDecision && !this.#isSeen(before!)) {
      this.form.error.set('FORMS.LOOK_AGAIN');
      return false;
    }
    // Where no newer version can be read, there is none to wait for.
    if (this.#seen === seen) this.#seen = undefined;
    return isTaken;
  }

  /** A control may show more of the record than its own field, such as the questions that it takes the answers to. */
  #isSeen(before: Stored): boolean {
    const [now, { fields = {} }] = [this.record()!, this.#wanted().context.kind.core];
    const isSame = (name: string) =>
      fields[name]?.kind === 'flag'
        ? !isOther(fields[name], name, before, now)
        : isUnchanged(valueAt(before, name), valueAt(now, name));
    return (
      this.layout().every(({ name }) => isSame(name)) &&
      Object.entries(fields).every(([path, spec]) => spec?.owned === true || !isOther(spec, path, before, now))
    );
  }

  /** Submits by the button of that label. */
  submit(label?: string): Promise<boolean> {
    const { order, rules, confirm, codes, locksOnRefusal, toast, saved, exit = 'previous' } = this.#declaration();
    const { context, mode } = this.#wanted();
    const button = this.#buttons().find((one) => one.label === label) ?? this.#buttons().at(-1);
    return this.form.submit({
      order,
      rules,
      codes: mode === 'edit' ? { 404: 'FORMS.GONE', ...codes } : codes,
      locksOnRefusal,
      confirm: () => this.#takesBack() || this.form.follow(button?.confirm ?? confirm),
      record: () => this.#next(button),
      send: () => this.#send(button),
      renew: () => this.#renew(),
      toast: button?.toast ?? toast ?? `COMMON_TOAST_MESSAGES.${MODES[mode].toast}`,
      announce: context.kind.module,
      log: [this.#source(), MODES[mode].operation],
      exit: async (record) => {
        await this.form.follow((given) => saved?.(record, given));
        // Anyone who went elsewhere during a long upload stays there.
        if (this.#page.destroyed) return;
        if (exit === 'stay') await this.load();
        else if (exit === 'previous') await this.leave(record);
        else if (typeof exit === 'string') await this.#navigation.redirectToUrl([context.pathTo(exit, record)]);
        else await this.#router.navigateByUrl(this.form.follow((given) => exit(record, given)));
      },
    });
  }

  /** A question to whoever is about to take a decision back. */
  #takesBack(): string {
    const { context, mode } = this.#wanted();
    const [{ core }, before] = [context.kind, this.record()];
    if (mode !== 'edit' || this.#declaration().action || !core.decided?.reopen || !before) return '';
    const fields = this.#labels(decidedChanges(core, before, this.form.values()));
    return fields && this.#texts.instant('FORMS.TAKES_BACK', { fields });
  }
  #labels(names: readonly string[]): string {
    const labels = names.flatMap((name) => labelIn(this.#wanted().context.kind.fields, name) ?? []);
    return labels.map((label) => this.#texts.instant(label) as string).join(', ');
  }

  leave(record = this.record()): Promise<void> {
    return this.#navigation.returnOr(this.#wanted().context.pathTo('list', record));
  }

  #bodyOf(button: SubmitButton | undefined) {
    const { context, mode } = this.#wanted();
    const isNew = mode === 'create';
    const own = bodyOf(this.form, this.layout(), context.kind.core);
    const body = {
      ...(isNew && { enterprise: this.form.place().enterprise }),
      ...own.body,
      ...(isNew && context.parentValues),
      ...this.form.follow(this.#declaration().body),
      ...this.form.follow(button?.body),
    };
    return { body, files: own.files };
  }

  /** The record as it would be stored: a file that was chosen stands in for the folder that it will get. */
  #next(button: SubmitButton | undefined): object {
    const { context, mode } = this.#wanted();
    const files = Object.entries(context.kind.core.fields ?? {}).flatMap(([name, spec]) =>
      spec && 'part' in spec ? [[name, this.form.get(name)] as const] : [],
    );
    const record = { ...(mode === 'edit' && this.record()), ...this.#bodyOf(button).body };
    return files.reduce<Values>((next, [name, value]) => withValue(next, name, value), record);
  }

  async #send(button: SubmitButton | undefined): Promise<Stored> {
    const { files, action } = this.#declaration();
    const { context, mode, id } = this.#wanted();
    const client = this.#collections.of(context.kind.core);
    const isNew = mode === 'create';
    const { body, files: own } = this.#bodyOf(button);
    const parts = files || own ? { ...own, ...this.form.follow(files) } : undefined;
    if (action) return client.run<Stored>(action, body, isNew ? undefined : id, this.#seen);
    const stored = isNew ? this.#created?._id : id;
    if (stored !== undefined)
      return (await client.update(stored, body, parts, isNew ? undefined : this.#seen)) as Stored;
    const replaces = this.#replaces;
    this.#replaces = false;
    return (this.#created = (await (replaces
      ? client.create(body, parts)
      : client.createFirst(body, parts))) as Stored);
  }

  #source(): string {
    const { context, mode, variant } = this.#wanted();
    return context.kind.logAs ?? `${context.kind.core.path}.${variant ?? mode}`;
  }
}
