import { computed, effect, inject, type Signal, signal, untracked } from '@angular/core';
import type { LookupRef } from '../../../domain/records/references.ts';
import { LookupNames } from '../../core/configuration/lookup-names.ts';
import { LoggerService } from '../../core/logger.ts';
import { parseApiError } from '../../core/rest/api-error.ts';
import { isBlank } from '../controls/field-control.ts';
import { type Option, optionOf, sameId } from '../controls/option.ts';
import { chosenValues } from '../references/reference-choices.ts';
import { ReferenceNames } from '../references/reference-names.ts';
import { ReferencePicker } from '../references/reference-picker.ts';
import type { Following } from './form-context.ts';
import type { FormField, Options } from './form-field.ts';
import type { FormStore } from './form-store.ts';
import { proposedSums } from './proposed-sums.ts';
import { storedChoice, storedChoices, storedId, storedName } from './stored-choice.ts';

const TYPING_MS = 300;
const NONE: Options = [];

/** Hooks make new objects each time; equal ones are no change. */
const sameValue = (a: unknown, b: unknown): boolean =>
  Object.is(a, b) || (!(a instanceof Blob) && typeof a === 'object' && JSON.stringify(a) === JSON.stringify(b));
/** Controls report an empty value in their own ways. */
const isSame = (a: unknown, b: unknown) => sameValue(a, b) || (isBlank(a) && isBlank(b));
const [NOT_LOADED, NO_ACCESS] = ['COMMON_FIELDS.NOT_LOADED', 'FORMS.NO_ACCESS'];
/** Why options could not be read. */
const reasonOf = (error: unknown) =>
  error === undefined ? '' : parseApiError(error).status === 403 ? NO_ACCESS : NOT_LOADED;
const sameValues = (a: readonly unknown[], b: readonly unknown[]) =>
  a.length === b.length && a.every((value, i) => sameValue(value, b[i]));

/** One field in one form, whatever its control: value, options, and all that follows. Make it where `inject()` works. */
export class FieldState {
  readonly declared: Signal<FormField>;
  readonly form: Signal<FormStore>;
  readonly #logger = inject(LoggerService);
  readonly #names = inject(LookupNames);
  readonly #picker = inject(ReferencePicker);
  readonly #references = inject(ReferenceNames);
  readonly #offered = signal<Options>([]);
  readonly #found = signal<Options>([]);
  readonly #hasRead = signal(false);
  readonly #tries = signal(0);
  readonly #isReading = signal(false);
  readonly #unread = signal('');
  readonly #taken = signal<Options>([]);
  readonly #inUse = computed(() => this.form().follow(this.declared().inUse) ?? [], { equal: sameValues });
  readonly #grounds = computed(() => (this.declared().dependsOn ?? []).map((name) => this.form().get(name)), {
    equal: sameValues,
  });
  /** The field's `reference()`, unless it stores its choices in a way of its own. */
  readonly #reference = computed(() => {
    const { spec, store } = this.declared();
    return spec?.kind === 'reference' && !store ? spec : undefined;
  });
  readonly #stored = computed(
    (): Options => {
      const reference = this.#reference();
      if (reference) return this.#references.stored(reference, this.form().values(), this.declared().name);
      return [this.value()].flat().flatMap((value) => this.#storedOption(value) ?? []);
    },
    { equal: sameValue },
  );
  #typing?: ReturnType<typeof setTimeout>;
  #searches = 0;
  #changes = 0;

  readonly label = computed(() => this.form().follow(this.declared().relabel) ?? this.declared().label);
  readonly value = computed(() => this.form().get(this.declared().name));
  readonly visible = computed(() => this.form().follow(this.declared().when) ?? true);
  readonly #isSettled = computed(() => this.form().isSettled(this.declared().name));
  readonly locked = computed(
    () => this.#isSettled() || (this.form().follow(this.declared().locked) ?? !!this.declared().derive),
  );
  readonly required = computed(() => this.form().follow(this.declared().required) ?? false);
  readonly min = computed(() => this.form().follow(this.declared().min));
  readonly max = computed(() => this.form().follow(this.declared().max));
  /** What is stored can be seen, even when its option is gone, not there yet, or was found by an earlier search. */
  readonly options = computed(() => {
    const offered = this.#offered().map((option) => optionOf(this.#found(), option.ID) ?? option);
    const known = this.#free([...offered, ...this.#found().filter(({ ID }) => !optionOf(offered, ID))]);
    const taken = (option: Option) => optionOf(this.#taken(), option.ID) ?? option;
    const stored = this.#stored().map(taken);
    return [...known, ...stored.filter(({ ID, NAME }) => NAME && !optionOf(known, ID))] as Options;
  });
  readonly #choiceBefore = computed(() => this.form().choiceBefore(this.declared().dependsOn ?? []));
  /** What to choose or create first, where there are no options. */
  readonly #first = computed(() => {
    if (!this.#hasRead() || this.options().length) return '';
    // What others have taken may be free once another field is changed.
    if (this.#offered().length) return 'FORMS.NONE_LEFT';
    return this.#choiceBefore() ?? this.form().follow(this.declared().missing) ?? '';
  });
  /** Why there is nothing to choose from, once that is known. */
  readonly missing = computed(() => {
    if (this.#unread() === NOT_LOADED) return NOT_LOADED;
    // What may stay empty asks for no other choice before it is opened.
    return this.required() || !this.#choiceBefore() ? this.#first() : '';
  });
  /** What stands in place of the options in an open list. */
  readonly note = computed(() => (this.#isReading() ? 'COMMON_FIELDS.SEARCHING' : this.#unread() || this.#first()));
  /** What is stored can't be shown yet: only the options have its name. */
  readonly lacksNames = computed(
    () => !!this.declared().options && !this.#hasRead() && this.chosenIds().some((id) => !optionOf(this.options(), id)),
  );
  /** The form's own first choice is on its way, and may show or hide other fields. */
  readonly lacksFirst = computed(() => {
    const { pick, spec } = this.declared();
    const isKnown = this.#hasRead() || !!this.#unread();
    return pick !== undefined && spec?.kind === 'lookup' && !isKnown && isBlank(this.value());
  });
  readonly chosenIds = computed(() => this.#stored().map(({ ID }) => ID));
  readonly chosen = computed(() => optionOf([...this.#taken(), ...this.options()], this.chosenIds()[0]));

  constructor(declared: Signal<FormField>, form: Signal<FormStore>) {
    this.declared = declared;
    this.form = form;
    this.#loadOptions();
    this.#pickAgain();
    this.#derive();
  }

  /** A change by the person. */
  change(value: unknown): void {
    const [{ name, clears = [] }, form] = [this.declared(), this.form()];
    const sums = () => proposedSums(form.place().kind?.core?.fields, form.values());
    const last = sums();
    if (!isSame(value, this.value())) form.hasInput.set(true);
    form.set(name, value);
    form.clear(clears);
    // A total that was overwritten, such as by a discount, stays until the lines add up to something else.
    form.patch(Object.fromEntries(Object.entries(sums()).filter(([total, sum]) => sum !== last[total])));
    this.#afterChange();
  }
  take(option: Option | undefined): void {
    if (!sameId(option?.ID, this.chosenIds()[0])) this.form().hasInput.set(true);
    this.#store(option);
    this.change(this.value());
  }
  takeMany(options: Options): void {
    const { name, store } = this.declared();
    const reference = this.#reference();
    this.#taken.set(options);
    this.change(
      reference
        ? chosenValues(reference, this.form().values(), name, options)[name]
        : storedChoices(options, this.value(), store),
    );
  }

  /** The person turns to the field, whose options may be there by now. */
  retry(): void {
    if (this.#unread() === NOT_LOADED || (this.#first() && !this.#isReading()))
      this.#tries.update((tries) => tries + 1);
  }

  /** Looks for more options once typing pauses; `done` ends the control's sign of it. */
  search(text: string, done: () => void): void {
    const { find } = this.declared();
    clearTimeout(this.#typing);
    if (!find) return done();
    const search = ++this.#searches;
    const look = () =>
      this.#ask(
        (context) => find(text, context),
        () => search === this.#searches,
        (found = [], error) => {
          this.#unread.set(reasonOf(error));
          this.#found.set(found);
        },
      ).finally(done);
    this.#typing = setTimeout(look, TYPING_MS);
  }

  #loadOptions(): void {
    let grounds: readonly unknown[] = [];
    effect((onCleanup) => {
      const isOther = grounds !== (grounds = this.#grounds());
      this.form().loads();
      this.#tries();
      const { options, pick } = this.declared();
      let current = true;
      onCleanup(() => (current = false));
      untracked(() => {
        // What belongs to other grounds must not stay on offer, apart from the name of what is chosen.
        this.#searches++;
        this.#found.set([]);
        if (isOther) {
          this.#offered.update((offered) => offered.filter(({ ID }) => this.chosenIds().some((id) => sameId(id, ID))));
          this.#hasRead.set(false);
        }
        this.#isReading.set(true);
        const loading = this.#ask<Options | undefined>(
          options,
          () => current,
          (loaded = NONE, error) => {
            this.#isReading.set(false);
            this.#hasRead.set(loaded !== NONE);
            this.#unread.set(reasonOf(error));
            this.#offered.set(loaded);
            this.#pick(loaded);
          },
        );
        if (pick !== undefined) this.form().waitFor(loading);
      });
    });
  }

  /** Somebody else's version starts with the same choices as any that is opened. */
  #pickAgain(): void {
    effect(() => {
      const renewal = this.form().renewal();
      if (renewal && !renewal.isJoined) untracked(() => this.#pick(this.#offered()));
    });
  }

  #derive(): void {
    let load: number | undefined;
    let renewal: unknown;
    effect((onCleanup) => {
      const { name, derive, dependsOn } = this.declared();
      if (!derive || this.#isSettled()) return;
      const form = this.form();
      const isFirst = load !== form.loads() || renewal !== form.renewal();
      load = form.loads();
      renewal = form.renewal();
      let current = true;
      onCleanup(() => (current = false));
      const take = (value: unknown) =>
        untracked(
          () => sameValue(value ?? null, this.value() ?? null) || form[isFirst ? 'begin' : 'set'](name, value ?? null),
        );
      if (!dependsOn) return void take(form.follow(derive));
      this.#grounds();
      untracked(() => {
        // A proposal leaves alone what was stored, and what the person has typed while it was on its way.
        if (isFirst && !this.locked() && (form.renewal()?.isJoined || !isBlank(this.value()))) return;
        const changes = this.#changes;
        form.waitFor(this.#ask(derive, () => current && changes === this.#changes, take));
      });
    });
  }

  #pick(options: Options): void {
    const { pick } = this.declared();
    if (pick === undefined) return;
    const free = this.#free(options);
    const option = pick === 'me' ? optionOf(free, this.form().place().me) : free[pick];
    if (!option || !isBlank(this.value())) return;
    this.#store(option);
    this.#afterChange();
  }

  #free(options: Options): Options {
    const inUse = this.#inUse();
    return inUse.length ? options.filter(({ ID }) => !inUse.some((id) => sameId(id, ID))) : options;
  }

  #store(option: Option | undefined): void {
    const [{ name, store }, reference, form] = [this.declared(), this.#reference(), this.form()];
    this.#taken.set(option ? [option] : []);
    if (!reference) return form.set(name, option ? storedChoice(option, store) : null);
    const keep = (chosen: Options) => form.patch(chosenValues(reference, form.values(), name, chosen));
    keep(this.#taken());
    const whole = option && this.#picker.complete(reference, option);
    const isCurrent = () => sameId(this.chosenIds()[0], option?.ID);
    if (whole) form.waitFor(this.#ask(whole, isCurrent, (record) => record && keep([record])));
  }

  #afterChange(): void {
    const { changed } = this.declared();
    const change = ++this.#changes;
    if (!changed) return;
    const form = this.form();
    form.waitFor(
      this.#ask(
        changed,
        () => change === this.#changes,
        (values) => values && form.patch(values),
      ),
    );
  }

  /** Hands on a hook's answer, at once if it has one, and drops a late one. A failure is logged and answers nothing. */
  async #ask<Answer>(
    hook: Following<Answer | Promise<Answer>>,
    isCurrent: () => boolean,
    take: (answer: Answer | undefined, failure?: unknown) => unknown,
  ): Promise<void> {
    let answer: Answer | undefined;
    let failure: unknown;
    try {
      const given = this.form().follow(hook);
      answer = given instanceof Promise ? await given : given;
    } catch (error) {
      failure = error;
      this.#logger.setLoggerError('FieldState', this.declared().name, error);
    }
    if (isCurrent()) take(answer, failure);
  }

  #storedOption(value: unknown): Option | undefined {
    const ID = storedId(value);
    if (ID === undefined) return undefined;
    const NAME =
      this.declared().nameOf?.(value as never) ||
      this.#names.lookupLanguageTranslations((value as Partial<LookupRef> | null)?.lookup_id) ||
      storedName(value);
    return { ...(typeof value === 'object' && value), ID, NAME };
  }
}
