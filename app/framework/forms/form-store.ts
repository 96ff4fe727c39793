import { computed, inject, Injector, linkedSignal, runInInjectionContext, type Signal, signal } from '@angular/core';
import { TranslateService } from '@ngx-translate/core';
import { storageKeysEnum } from '../../../domain/constants/storage-keys.ts';
import { valueAt } from '../../../domain/records/paths.ts';
import { CHANGED_MEANWHILE, type Fault, faultsIn, isUnchanged } from '../../../domain/records/rules.ts';
import { stored } from '../../core/local-storage.ts';
import { plainName } from '../../core/rest/refusals.ts';
import { RecordLookups } from '../../core/records/record-lookups.ts';
import type { FieldMessage } from '../controls/field-control.ts';
import type { Option } from '../controls/option.ts';
import { labelIn } from '../kinds/label-in.ts';
import type { Changes, Draft, FieldName, Following, FormContext, FormPlace, FormRule } from './form-context.ts';
import type { Values } from './form-field.ts';
import { joinedValues } from './joined-changes.ts';
import { type Submission, submit } from './submit.ts';

/** Whatever a form asks before it is sent: a control, or a block of controls. */
export interface Checked {
  /** Shows its own message when it is not. */
  isValid(): boolean;
  focus?(): void;
  /** Shows a message of the form's; `at` is the path below the field that it is about, if any. False when it can't. */
  showMessage?(message: FieldMessage, at: string): boolean | void;
  clearMessage?(): void;
}

/** A field, part or block, as its form knows it. */
export interface Member extends Partial<Omit<Checked, 'showMessage'>> {
  /** A translation key. */
  label?(): string;
  /** Shows what is wrong with it. False when it can't: it is hidden, locked or only read. */
  tell?(message: FieldMessage, at: string): boolean;
  /** Says that somebody else has stored another value than the one entered here. False when it can't, as above. */
  tellOther?(stored: Values): boolean;
  /** Of values that it keeps itself: takes what is stored now. False when something was entered here. */
  renew?(): boolean;
  /** The option that its value came from. */
  chosen?(): Option | undefined;
  /** What can be chosen in it now, and how. */
  offered?(): readonly Option[];
  take?(option: Option): void;
  /** Fields that it adds to the body. */
  sent?(): object | undefined;
  /** Stores what it holds beside the record, once that is stored. Rejects when it can't. */
  saveUnsent?(): Promise<void>;
  /** Values of its own that are on their way. */
  pending?(): Promise<unknown> | undefined;
  /** Fields that are emptied along with it. */
  readonly clears?: readonly string[];
}

/** A group whose members are all validated, so that each shows its message. */
export interface CheckGroup<T = Values> {
  readonly all: readonly FieldName<T>[];
}
export const all = <const Name extends string>(...names: Name[]): { readonly all: readonly Name[] } => ({ all: names });

/** A field, a group of fields, or a rule of the whole form. */
export type Check<T = Values> = FieldName<T> | CheckGroup<T> | FormRule<T>;

/** The record with another value at a dotted path; only the objects on the way there are copied. */
export function withValue(record: Values, path: string, value: unknown): Values {
  const [step = '', ...rest] = path.split('.');
  if (!rest.length) return { ...record, [step]: value };
  const inner = record[step];
  return {
    ...record,
    [step]: withValue(inner !== null && typeof inner === 'object' ? (inner as Values) : {}, rest.join('.'), value),
  };
}

const withChanges = (values: Values, changes: object): Values =>
  Object.entries(changes).reduce((next, [path, value]) => withValue(next, path, value), values);

/** The state of one form: values, members, error line and submission. Make it where `inject()` works. */
export class FormStore<T = Values> {
  readonly #injector = inject(Injector);
  readonly #lookups = inject(RecordLookups);
  readonly #values = signal<Values>({});
  readonly #members = signal<ReadonlyMap<string, Member>>(new Map());
  readonly #loads = signal(0);
  readonly #pending = new Set<Promise<unknown>>();
  readonly #place: Signal<FormPlace<T>>;
  #loaded: Values = {};

  /** Plain and never changed in place: each change makes a new object. */
  readonly values = this.#values.asReadonly() as Signal<Draft<T>>;
  /** Incremented whenever another record is loaded. */
  readonly loads = this.#loads.asReadonly();
  /** A key or a text. Any change may have mended what was wrong, so it empties the line. */
  readonly error = linkedSignal({ source: this.#values, computation: () => '' });
  readonly busy = signal(false);
  /** The person has entered something that is not stored yet. */
  readonly hasInput = linkedSignal({ source: this.loads, computation: () => false });
  readonly refused = linkedSignal({ source: this.#values, computation: () => false });
  readonly context = computed((): FormContext<T> => ({
    ...this.#place(),
    values: this.values(),
    chosen: <O>(name: string) => this.#members().get(name)?.chosen?.() as (Option & O) | undefined,
  }));

  constructor(values: Changes<NoInfer<T>> = {}, place: () => Partial<FormPlace<NoInfer<T>>> = () => ({})) {
    this.#values.set(withChanges({}, values));
    this.#place = computed(() => ({
      mode: 'create',
      me: Number(stored(storageKeysEnum.LOG_IN_USER_ID)),
      enterprise: this.#lookups.getSelcetedEnterpriseObj(),
      ...place(),
    }));
  }

  /** Where the form stands, without following its values. */
  place(): FormPlace<T> {
    return this.#place();
  }

  get(name: FieldName<T>): unknown {
    return valueAt(this.#values(), name);
  }
  set(name: FieldName<T>, value: unknown): void {
    if (!Object.is(this.get(name), value)) this.#values.update((values) => withValue(values, name, value));
  }
  patch(changes: Changes<T>): void {
    this.#values.update((values) => withChanges(values, changes));
  }
  /** Empties fields, and those that they clear in turn. */
  clear(names: readonly FieldName<T>[]): void {
    const emptied = new Set<string>(names);
    for (const name of emptied) {
      this.set(name as FieldName<T>, null);
      for (const next of this.#members().get(name)?.clears ?? []) emptied.add(next);
    }
  }
  /** Takes another record's values. */
  load(values: Changes<T>): void {
    this.#loaded = withChanges({}, values);
    this.#values.set(this.#loaded);
    this.#loads.update((count) => count + 1);
  }

  /**
   * Puts what somebody else has stored meanwhile beneath what was entered. False when both have changed the same: that
   * keeps what was entered here, and says so.
   */
  renew(values: Changes<T>): boolean {
    const [before, stored] = [this.#loaded, withChanges({}, values)];
    const { value, clashes } = joinedValues(this.#place().kind?.core?.fields ?? {}, before, this.#values(), stored);
    this.#loaded = stored;
    this.#values.set(value);
    const members = [...this.#members()];
    const told = members.filter(
      ([name, member]) => clashes.some((path) => `$${path}` === name || path === name) && member.tellOther?.(stored),
    );
    const kept = members.filter(
      ([name, member]) => !isUnchanged(valueAt(before, name), valueAt(stored, name)) && member.renew?.() === false,
    );
    for (const [field] of kept) this.refuse({ text: CHANGED_MEANWHILE, field });
    told[0]?.[1].focus?.();
    return !told.length && !kept.length;
  }

  /** A fixed value as it is, or what a hook says now. */
  follow<Result>(value: Following<Result, T>): Result {
    if (typeof value !== 'function') return value;
    return runInInjectionContext(this.#injector, () => (value as (context: FormContext<T>) => Result)(this.context()));
  }

  /** Makes a member known while it is there; the result forgets it again. */
  register(name: string, member: Member): () => void {
    this.#members.update((members) => new Map(members).set(name, member));
    return () => this.#members.update((members) => new Map([...members].filter(([, other]) => other !== member)));
  }
  members(): readonly Member[] {
    return [...this.#members().values()];
  }
  member(name: string): Member | undefined {
    return this.#members().get(name);
  }

  /** Holds back a submission until a value that is on its way has come. */
  waitFor(work: Promise<unknown>): void {
    const done = () => this.#pending.delete(pending);
    const pending: Promise<unknown> = work.then(done, done);
    this.#pending.add(pending);
  }
  /** Values that are on their way; nothing when there are none. */
  pending(): Promise<unknown> | undefined {
    const pending = [...this.#pending, ...this.members().flatMap((member) => member.pending?.() ?? [])];
    return pending.length ? Promise.all(pending) : undefined;
  }

  /** Asks what `order` names, then all other members, then the rules. The first that fails stops and gets the focus. */
  check(order: readonly Check<T>[] = [], rules: readonly FormRule<T>[] = []): boolean {
    const named = order.flatMap((check): readonly string[] =>
      typeof check === 'string' ? [check] : typeof check === 'object' ? check.all : [],
    );
    const others = [...this.#members().keys()].filter((name) => !named.includes(name)) as FieldName<T>[];
    return this.checkOnly([...order, ...others, ...rules]);
  }
  /** Asks these alone, as one step of several does. What is not shown is valid. */
  checkOnly(checks: readonly Check<T>[]): boolean {
    return checks.every((check) => {
      if (typeof check === 'function') {
        this.error.set(this.follow(check) ?? '');
        return !this.error();
      }
      const failed = (typeof check === 'string' ? [check] : check.all)
        .map((name) => this.#members().get(name))
        .filter((member) => member?.isValid?.() === false);
      failed[0]?.focus?.();
      return !failed.length;
    });
  }

  /** What the rules of the form's kind find wrong with a record. */
  faults(record: object): readonly Fault[] {
    const { kind, mode, record: before } = this.#place();
    return kind?.core ? faultsIn(kind.core, record, new Date(), mode === 'edit' ? (before as object) : undefined) : [];
  }
  /** Asks those rules about what is to be sent, and shows the first that it breaks. */
  obeys(record: object): boolean {
    const [fault] = this.faults(record);
    if (fault) this.refuse(fault);
    return !fault;
  }
  /** Shows what is wrong at its field and leads there; in words, when the form doesn't show that field. */
  refuse({ text, values, field = '' }: Fault): void {
    const steps = field.split('.');
    for (let length = steps.length; length; length--) {
      const name = steps.slice(0, length).join('.');
      // A page's own field may stand in for one that is hidden.
      for (const member of [name, `$${name}`].map((one) => this.#members().get(one)))
        if (member?.tell?.({ text, values }, steps.slice(length).join('.'))) return member.focus?.();
    }
    const texts = this.#injector.get(TranslateService);
    const words = texts.instant(text, values) as string;
    this.error.set(field ? `${texts.instant(this.#labelOf(field))}: ${words}` : words);
    this.#members().get(steps[0]!)?.focus?.();
  }
  #labelOf(field: string): string {
    const label = this.#members().get(field)?.label?.() ?? labelIn(this.#place().kind?.fields, field);
    return label ?? plainName(field);
  }

  /** Checks, sends, and tells what came of it. True when all was stored. */
  submit<Reply>(submission: Submission<T, Reply>): Promise<boolean> {
    return runInInjectionContext(this.#injector, () => submit(this, submission));
  }
}
