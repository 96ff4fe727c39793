import {
  ApplicationRef,
  computed,
  inject,
  Injector,
  linkedSignal,
  runInInjectionContext,
  type Signal,
  signal,
  untracked,
} from '@angular/core';
import { TranslateService } from '@ngx-translate/core';
import type { FieldSpecs } from '../../../domain/records/fields.ts';
import { valueAt } from '../../../domain/records/paths.ts';
import { type Fault, faultsIn, isOther, isSettled, isUnchanged } from '../../../domain/records/rules.ts';
import { plainName } from '../../core/rest/refusals.ts';
import { RecordLookups } from '../../core/records/record-lookups.ts';
import { session } from '../../core/session/session.ts';
import { type FieldMessage, isBlank } from '../controls/field-control.ts';
import type { Option } from '../controls/option.ts';
import { labelIn } from '../kinds/label-in.ts';
import type { Changes, Draft, FieldName, Following, FormContext, FormPlace, FormRule } from './form-context.ts';
import type { Values } from './form-field.ts';
import { joinedValues, type Versions } from './joined-changes.ts';
import { type Submission, submit } from './submit.ts';
import type { TypedInput } from './typed-input.ts';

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
  required?(): boolean;
  /** Shows what is wrong with it. False when it can't: it is hidden, locked or only read. */
  tell?(message: FieldMessage, at: string): boolean;
  /**
   * Says that somebody else has stored another value than the one entered here; `at` are the paths below the field. False
   * when it can't, as above.
   */
  tellOther?(stored: Values, at: readonly string[]): boolean;
  /** What was entered in a part that keeps its value itself, and the value with which it began; nothing when untouched. */
  entered?(): { readonly value: unknown; readonly start: unknown } | undefined;
  /** Of such a part: takes the form's value. */
  reload?(): void;
  /** Of such a part: what is put into it from here on counts as entered. */
  touch?(): void;
  /** Its value is a list of choices, whose order means nothing. */
  readonly isChoice?: boolean;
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

/** A field, or a rule of the whole form. */
export type Check<T = Values> = FieldName<T> | FormRule<T>;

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

/** First all shows what is stored now; once joined, what was entered lies on top and is not to be proposed again. */
interface Renewal {
  readonly isJoined: boolean;
}

/** The state of one form: values, members, error line and submission. Make it where `inject()` works. */
export class FormStore<T = Values> {
  readonly #injector = inject(Injector);
  readonly #lookups = inject(RecordLookups);
  readonly #values = signal<Values>({});
  readonly #members = signal<ReadonlyMap<string, Member>>(new Map());
  readonly #loads = signal(0);
  readonly #pending = new Set<Promise<unknown>>();
  readonly #place: Signal<FormPlace<T>>;
  readonly #renewal = signal<Renewal | undefined>(undefined);
  #loaded: Values = {};
  /** The loaded values with what the form has put in by itself, before anything was entered. */
  #start: Values = {};

  /** Plain and never changed in place: each change makes a new object. */
  readonly values = this.#values.asReadonly() as Signal<Draft<T>>;
  /** Incremented whenever another record is loaded. */
  readonly loads = this.#loads.asReadonly();
  /** The last time that what somebody else has stored was brought in. */
  readonly renewal = this.#renewal.asReadonly();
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
    this.#change(() => withChanges({}, values));
    this.#place = computed(() => ({
      mode: 'create',
      me: session.me,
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
    if (!Object.is(this.get(name), value)) this.#change((values) => withValue(values, name, value));
  }
  /** A value with which the form begins, although something may have been entered elsewhere by now. */
  begin(name: FieldName<T>, value: unknown): void {
    this.#start = withValue(this.#start, name, value);
    this.set(name, value);
  }
  patch(changes: Changes<T>): void {
    this.#change((values) => withChanges(values, changes));
  }
  #change(change: (values: Values) => Values): void {
    this.#values.update(change);
    untracked(() => this.hasInput() || (this.#start = this.#values()));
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
    this.#loaded = this.#start = withChanges({}, values);
    this.#values.set(this.#loaded);
    this.#loads.update((count) => count + 1);
  }

  /** What was entered and is not stored yet; nothing when that is nothing. */
  typed(): TypedInput | undefined {
    return this.hasInput() ? this.#typedIn(this.members()) : undefined;
  }
  /** Parts keep their values themselves. */
  #typedIn(members: readonly Member[]): TypedInput {
    let [before, own] = [this.#start, this.#values()];
    for (const [name, part] of this.#members()) {
      const input = members.includes(part) && part.entered?.();
      if (!input) continue;
      before = withValue(before, name, input.start);
      own = withValue(own, name, input.value);
    }
    return { before, own };
  }

  /**
   * Puts what somebody else has stored meanwhile beneath what was entered. False when both have changed the same: that
   * keeps what was entered here, and says so. `reveal` brings the first such field into sight, where it may be hidden.
   */
  async renew(values: Changes<T>, reveal?: (name: string) => void): Promise<boolean> {
    const loaded = withChanges({}, values);
    const isNewer = (name: string) => !isUnchanged(valueAt(this.#loaded, name), valueAt(loaded, name));
    const newer = [...this.#members()].flatMap(([name, part]) => (part.reload && isNewer(name) ? [part] : []));
    const typed = this.#typedIn(newer);
    this.#loaded = loaded;
    // As in a form that is opened anew, all that follows from the stored values is derived from them first.
    await this.#show(loaded, newer, false);
    return this.#join({ ...typed, others: this.#typedIn(newer).own }, newer, reveal);
  }

  /** Puts in again what was entered when the form was cut off, on top of what it shows now. */
  async restore({ before, own }: TypedInput): Promise<void> {
    // It may be called while the form is being rendered.
    await Promise.resolve();
    await this.settle();
    const isEntered = (name: string) => !isUnchanged(valueAt(before, name), valueAt(own, name));
    const parts = [...this.#members()].flatMap(([name, part]) => (part.reload && isEntered(name) ? [part] : []));
    for (const part of parts) part.touch?.();
    const others = this.#typedIn(parts).own;
    // A new record has nobody else's values, only defaults, which may follow the clock.
    const isStored = this.#place().mode === 'edit';
    this.hasInput.set(true);
    await this.#join({ before: { ...others, ...(isStored && before) }, own: { ...others, ...own }, others }, parts);
  }

  async #show(version: Values, parts: readonly Member[], isJoined: boolean): Promise<void> {
    this.#values.set(version);
    this.#renewal.set({ isJoined });
    for (const part of parts) part.reload!();
    await Promise.resolve();
    await this.settle();
  }

  async #join(
    { before, own, others }: Versions<Values>,
    parts: readonly Member[],
    reveal?: (name: string) => void,
  ): Promise<boolean> {
    const { value, clashes } = joinedValues(this.#specs(), { before, own, others });
    this.#start = others;
    await this.#show(value, parts, true);

    const [first] = this.tellOthers(others, clashes);
    if (!first) return true;
    reveal?.(first);
    this.member(first)?.focus?.();
    return false;
  }
  /** What is declared of the values: by the record's core, and by the controls that offer several choices. */
  #specs(): FieldSpecs {
    const specs = this.#place().kind?.core?.fields ?? {};
    const choices = [...this.#members()].flatMap(([name, { isChoice }]) => {
      const spec = specs[name] ?? { kind: 'list' };
      return isChoice && spec.kind === 'list' ? [[name, { ...spec, isChoice }] as const] : [];
    });
    return { ...specs, ...Object.fromEntries(choices) };
  }
  /** Says at the fields what somebody else has made of the values at these paths, and gives the names of those fields. */
  tellOthers(others: Values, clashes: readonly string[]): readonly string[] {
    const isAbout = (name: string, clash: string) =>
      `${clash}.`.startsWith(`${name}.`) ||
      (name.startsWith(`${clash}.`) && !isUnchanged(valueAt(this.#values(), name), valueAt(others, name)));
    return [...this.#members()].flatMap(([name, member]) => {
      const own = clashes.filter((clash) => isAbout(name, clash)).map((clash) => clash.slice(name.length + 1));
      return own.length && member.tellOther?.(others, own) ? [name] : [];
    });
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
  /** In words, the first of these fields that must be filled in and is not: others have no options until it is. */
  choiceBefore(names: readonly string[]): string | undefined {
    const members = this.#members();
    // A path may lead into the value of a field, as to the id of a reference.
    const fieldAt = (path: string) => [...members.keys()].find((one) => `${path}.`.startsWith(`${one}.`)) ?? '';
    const name = names
      .map(fieldAt)
      .find((one) => members.get(one)?.required?.() && isBlank(this.get(one as FieldName<T>)));
    if (name === undefined) return undefined;
    const texts = this.#injector.get(TranslateService);
    return texts.instant('FORMS.CHOOSE_FIRST', { field: texts.instant(this.#labelOf(name)) }) as string;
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
  /** Rendering starts the derivations that the last change has caused, and hands their values to the controls. */
  async settle(): Promise<void> {
    const application = this.#injector.get(ApplicationRef);
    application.tick();
    for (let pending; (pending = this.pending()); application.tick()) await pending;
  }
  /** Values that are on their way; nothing when there are none. */
  pending(): Promise<unknown> | undefined {
    const pending = [...this.#pending, ...this.members().flatMap((member) => member.pending?.() ?? [])];
    return pending.length ? Promise.all(pending) : undefined;
  }

  /**
   * Asks what `order` names, then all other members, so that each shows what is wrong with it; the first gets the focus.
   * A rule is asked once the fields before it are valid. What it finds wrong comes before any field after it.
   */
  check(order: readonly Check<T>[] = [], rules: readonly FormRule<T>[] = []): boolean {
    const others = [...this.#members().keys()].filter(
      (name) => !order.includes(name as FieldName<T>),
    ) as FieldName<T>[];
    return this.checkOnly([...order, ...others, ...rules]);
  }
  /** Asks these alone, as one step of several does. What is not shown is valid. */
  checkOnly(checks: readonly Check<T>[]): boolean {
    let first: Member | undefined;
    for (const check of checks) {
      if (typeof check !== 'function') {
        const member = this.#members().get(check);
        if (member?.isValid?.() === false) first ??= member;
      } else if (!first) {
        this.error.set(this.follow(check) ?? '');
        if (this.error()) return false;
      }
    }
    first?.focus?.();
    return !first;
  }

  /** Whether a decision that stands locks the field. What was changed already stays open, so that it can be put right. */
  isSettled(name: string): boolean {
    const { kind, mode, record } = this.#place();
    const [core, before, values] = [kind?.core, record as object | undefined, this.#values()];
    const [field] = name.split('.') as [string];
    return (
      !!core &&
      !!before &&
      mode === 'edit' &&
      isSettled(core, field, values, before) &&
      !isOther(core.fields?.[field], field, before, values)
    );
  }
  /** What the rules of the form's kind find wrong with a record. */
  faults(record: object): readonly Fault[] {
    const { kind, mode, record: before } = this.#place();
    return kind?.core ? faultsIn(kind.core, record, new Date(), mode === 'edit' ? (before as object) : undefined) : [];
  }
  /** Asks those rules about what is to be sent, shows at the fields what it breaks, and leads to the first. */
  obeys(record: object): boolean {
    const [first, ...others] = this.faults(record);
    if (!first) return true;
    // Not inside lines, whose forms would open. Of several faults of a field the first stands.
    for (const { text, values, field } of others.toReversed())
      if (field && field !== first.field) this.#members().get(field)?.tell?.({ text, values }, '');
    this.refuse(first);
    return false;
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
