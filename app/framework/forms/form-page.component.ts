import { NgComponentOutlet } from '@angular/common';
import { Component, computed, inject, Injector, input, linkedSignal, resource, runInInjectionContext, signal, type Type, untracked, viewChildren } from '@angular/core';
import { ActivatedRoute } from '@angular/router';
import { TranslatePipe } from '@ngx-translate/core';
import type { FieldSpec } from '../../../domain/records/fields.ts';
import { valueAt, setAt } from '../../../domain/records/paths.ts';
import type { StoredRecord } from '../../../domain/records/references.ts';
import { Analytics } from '../../core/analytics.ts';
import { LoggerService } from '../../core/logger.ts';
import { PageNavigation } from '../../core/navigation/page-navigation.ts';
import { AppRouteReuseStrategy } from '../../core/navigation/route-reuse.ts';
import { UiUtilsService } from '../../core/notices/ui-utils.ts';
import { Collections } from '../../core/rest/collections.ts';
import { Refusals } from '../../core/rest/refusals.ts';
import { ButtonComponent } from '../controls/button.component.ts';
import type { PageTitleItem } from '../header/page-header-items.ts';
import { PageheaderComponent } from '../header/page-header.component.ts';
import { FormFields } from '../kinds/form-fields.ts';
import type { FormDeclaration, FormRule, Kind, KindField, KindPart } from '../kinds/kind.ts';
import { PageContexts } from '../kinds/page-context.ts';
import { pathOf } from '../kinds/record-routes.ts';
import { partsOf, sectionsOf } from '../kinds/sections.ts';
import { RecordHistoryComponent } from '../views/record-history.component.ts';
import { follow, type FormField, type Values } from './form-field.ts';
import type { BlockContext } from './embedded-block.ts';
import { EmbeddedPartComponent } from './embedded-part.component.ts';
import { FormFieldComponent } from './form-field.component.ts';
import { FormStore } from './form-store.ts';
import { changedFiles, fileSpecOf } from './record-files.ts';

type FormMode = 'create' | 'edit';

/** Makes or changes one record: checks in the declared order, sends a copy, and leaves only when it is stored. */
@Component({
  selector: 'app-form-page',
  imports: [ButtonComponent, EmbeddedPartComponent, FormFieldComponent, NgComponentOutlet, PageheaderComponent, RecordHistoryComponent, TranslatePipe],
  templateUrl: './form-page.component.html',
  styleUrl: '../views/record-page.scss',
})
export class FormPageComponent {
  readonly kind = input.required<Kind<StoredRecord>>();
  readonly mode = input.required<FormMode>();
  readonly id = input<string>();
  /** A new record that starts like the one with the id. */
  readonly copies = input(false);
  readonly #route = inject(ActivatedRoute);
  readonly #injector = inject(Injector);
  readonly #collections = inject(Collections);
  readonly #contexts = inject(PageContexts);
  readonly #fields = inject(FormFields);
  readonly #navigation = inject(PageNavigation);
  readonly #kept = inject(AppRouteReuseStrategy);
  readonly #notices = inject(UiUtilsService);
  readonly #refusals = inject(Refusals);
  readonly #logger = inject(LoggerService);
  readonly #analytics = inject(Analytics);

  protected readonly form = new FormStore();
  /** Whatever was wrong with the form as a whole may be mended by the next change. */
  protected readonly error = linkedSignal({ source: this.form.values, computation: () => '' });
  protected readonly isSubmitButtonDisabled = signal(false);
  protected readonly context = computed(() => this.#contexts.of(this.kind(), this.#route));
  protected readonly declaration = computed((): FormDeclaration<StoredRecord> => this.kind()[this.mode()] ?? {});
  protected readonly sections = computed(() =>
    sectionsOf(this.kind(), this.mode()).map(({ title, fields }) => ({
      title,
      fields: fields.map(([name, field]: [string, KindField]) => this.#fields.of(this.kind(), name, field, this.mode())),
    })),
  );
  protected readonly named = computed(() => {
    const record = this.record.hasValue() ? this.record.value() : undefined;
    return record ? this.declaration().title?.(record) : undefined;
  });
  protected readonly titles = computed((): PageTitleItem[] => [
    { key: this.kind().recordTitle ?? this.kind().title },
    ...(this.named() ? [{ value: this.named() }] : []),
    { key: '', value: '-' },
    { key: this.mode() === 'create' ? 'COMMON_BUTTONS.BUTTON_CREATE' : 'COMMON_BUTTONS.BUTTON_EDIT' },
  ]);
  protected readonly record = resource({
    params: () => ({ kind: this.kind(), id: this.id(), isNew: this.mode() === 'create', copies: this.copies() }),
    loader: async ({ params: { kind, id, isNew, copies } }) => {
      try {
        const { track } = untracked(this.declaration);
        if (track) this.#analytics.trackView(track);
        const context = untracked(this.context);
        const query = [['enterprise.enterprise_id', context.enterprise.enterprise_id]] as const;
        const source = isNew && !copies ? undefined : await this.#collections.of(kind.core).get(id!, query, true);
        const record = isNew ? undefined : source;
        const start = untracked(this.declaration).start;
        this.form.load({ ...this.#firstValues(), ...source, ...(start && (await runInInjectionContext(this.#injector, () => start(context, record)))) });
        return record ?? null;
      } catch (error) {
        this.#logger.setLoggerError(this.#source(), 'getRecordById', error);
        throw new Error(String(error));
      }
    },
  });
  protected readonly partElements = viewChildren(EmbeddedPartComponent);
  protected readonly parts = computed(() => {
    if (!this.record.hasValue()) return [];
    this.record.value();
    return partsOf(this.kind(), this.mode(), untracked(this.form.values));
  });
  protected readonly blockContext = computed((): BlockContext => ({ mode: this.mode(), enterpriseId: this.context().enterprise.enterprise_id }));
  protected readonly blocks = resource({
    params: () => ({ kind: this.kind(), mode: this.mode() }),
    loader: ({ params: { kind, mode } }) =>
      Promise.all(
        Object.values(kind.blocks ?? {})
          .filter((block) => block.in.includes(mode))
          .map(async (block) => ({ title: block.title, component: (await block.load()) as Type<unknown>, inputs: block.inputs ?? {} })),
      ),
  });

  protected async submit(): Promise<void> {
    const { order } = this.declaration();
    const checks = order?.map((check) => (typeof check === 'function' ? this.#rule(check) : check));
    if (this.isSubmitButtonDisabled() || !this.form.check(checks)) return;
    this.isSubmitButtonDisabled.set(true);
    try {
      await this.#send();
    } catch (error) {
      this.#logger.setLoggerError(this.#source(), this.mode() === 'create' ? 'createRecord' : 'updateRecord', error);
      this.error.set(this.#refusals.explain(error));
    } finally {
      this.isSubmitButtonDisabled.set(false);
    }
  }

  protected cancel(): Promise<void> {
    return this.#navigation.returnOr(pathOf(this.kind(), 'list'));
  }

  protected readonly isShown = (fields: readonly FormField[]) => fields.some((field) => field.when?.(this.form.values()) ?? true);

  protected readonly blockInputs = (inputs: Readonly<Record<string, unknown>>) => ({
    ...inputs,
    mode: this.mode(),
    record: this.record.hasValue() ? this.record.value() : undefined,
  });

  async #send(): Promise<void> {
    const { files, toast, exit = 'previous' } = this.declaration();
    const kind = this.kind();
    const client = this.#collections.of(kind.core);
    const values = this.form.values();
    const changed = changedFiles(kind.core, this.#names(), values);
    const body = { ...this.#body(), ...(changed.removed.length && { removed_files: changed.removed }) };
    const parts = files || changed.parts ? { ...changed.parts, ...files?.(values) } : undefined;
    await (this.mode() === 'create' ? client.create(body, parts) : client.update(this.id()!, body, parts));
    this.#notices.displaytoastMessage(
      `COMMON_TOAST_MESSAGES.${toast ?? (this.mode() === 'create' ? 'TOAST_SUCCESS_CREATE' : 'TOAST_SUCCESS_EDIT')}`,
    );
    this.#kept.clearModuleRouteCache(kind.module);
    this.#navigation.changeEvent(kind.module);
    if (exit === 'list') await this.#navigation.redirectToUrl([pathOf(kind, 'list')]);
    else if (exit === 'previous') await this.cancel();
    else this.record.reload();
  }

  /** The fields that can be changed, as they are now; what the page only shows is not sent. */
  #names(): readonly string[] {
    const values = this.form.values();
    const shown = this.sections().flatMap((section) => section.fields);
    return this.declaration().send ?? shown.filter((field) => !follow(field.locked, values) && (field.when?.(values) ?? true)).map((field) => field.name);
  }
  #body(): object {
    const { body } = this.declaration();
    const values = this.form.values();
    const sent: Values = {};
    for (const name of this.#names()) if (!fileSpecOf(this.kind().core, name)) setAt(sent, name, structuredClone(valueAt(values, name)) ?? null);
    for (const element of this.partElements()) {
      const more = (element.part() as KindPart).send?.(element.value() as never, this.mode());
      if (more) Object.assign(sent, more);
      else setAt(sent, element.name(), element.value());
      Object.assign(sent, element.beside());
    }
    const own = this.mode() === 'create' ? { enterprise: this.context().enterprise, ...sent } : sent;
    const record = this.record.hasValue() ? (this.record.value() ?? undefined) : undefined;
    return body ? { ...own, ...runInInjectionContext(this.#injector, () => body(values, this.context(), record)) } : own;
  }

  #firstValues(): Values {
    const specs = Object.entries(this.kind().core.fields ?? {}) as [string, FieldSpec | undefined][];
    return Object.fromEntries(specs.flatMap(([name, spec]) => (spec?.kind === 'flag' ? [[name, spec.start === true]] : [])));
  }

  #rule(rule: FormRule): (values: Values) => boolean {
    return (values) => {
      const fault = rule(values);
      this.error.set(fault ?? '');
      return !fault;
    };
  }

  #source(): string {
    return this.kind().logAs ?? `${this.kind().core.path}.${this.mode()}`;
  }
}
