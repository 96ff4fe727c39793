import { NgComponentOutlet } from '@angular/common';
import { Component, computed, inject, Injector, input, resource, runInInjectionContext, signal, type Type } from '@angular/core';
import { ActivatedRoute, Router } from '@angular/router';
import { TranslatePipe } from '@ngx-translate/core';
import { valueAt } from '../../../domain/records/paths.ts';
import type { LookupRef, StoredRecord } from '../../../domain/records/references.ts';
import { Analytics } from '../../core/analytics.ts';
import { LoggerService } from '../../core/logger.ts';
import { SafeMarkupPipe } from '../../core/markup/safe-markup.ts';
import { Collections } from '../../core/rest/collections.ts';
import { TextForms } from '../../core/texts/text-forms.ts';
import { ButtonComponent } from '../controls/button.component.ts';
import type { Values } from '../forms/form-field.ts';
import type { BlockContext } from '../forms/embedded-block.ts';
import { EmbeddedPartComponent } from '../forms/embedded-part.component.ts';
import type { PageTitleItem } from '../header/page-header-items.ts';
import { PageheaderComponent } from '../header/page-header.component.ts';
import type { Kind, KindField } from '../kinds/kind.ts';
import { PageContexts } from '../kinds/page-context.ts';
import { pathOf } from '../kinds/record-routes.ts';
import { partsOf, sectionsOf } from '../kinds/sections.ts';
import { StatusChangeComponent } from '../status/status-change.component.ts';
import { FieldTexts } from './field-texts.ts';
import { RecordHistoryComponent } from './record-history.component.ts';

/** One record to read: its fields, its blocks and its history. */
@Component({
  selector: 'app-view-page',
  imports: [ButtonComponent, EmbeddedPartComponent, NgComponentOutlet, PageheaderComponent, RecordHistoryComponent, SafeMarkupPipe, StatusChangeComponent, TranslatePipe],
  templateUrl: './view-page.component.html',
  styleUrl: './record-page.scss',
})
export class ViewPageComponent {
  readonly kind = input.required<Kind<StoredRecord>>();
  readonly id = input.required<string>();
  /** On its status page, a record is shown with what changes its status. */
  readonly mode = input<'view' | 'status'>('view');
  readonly #route = inject(ActivatedRoute);
  readonly #router = inject(Router);
  readonly #collections = inject(Collections);
  readonly #contexts = inject(PageContexts);
  readonly #logger = inject(LoggerService);
  readonly #texts = inject(FieldTexts);
  readonly #titles = inject(TextForms);
  readonly #analytics = inject(Analytics);
  readonly #injector = inject(Injector);

  protected readonly context = computed(() => this.#contexts.of(this.kind(), this.#route));
  protected readonly name = signal('');
  protected readonly record = resource({
    params: () => ({ kind: this.kind(), id: this.id() }),
    loader: async ({ params: { kind, id } }) => {
      if (kind.view?.track) this.#analytics.trackView(kind.view.track);
      try {
        const record = await this.#collections.of(kind.core).get(id, [['enterprise.enterprise_id', this.context().enterprise.enterprise_id]]);
        const { title } = kind.view ?? {};
        const named = String(valueAt(record, kind.core.display) ?? '');
        this.#titles.setCurrentPageTitle(named, id);
        this.name.set(title ? await runInInjectionContext(this.#injector, () => title(record, this.context())) : named);
        return record;
      } catch (error) {
        this.#logger.setLoggerError(kind.logAs ?? `${kind.core.path}.view`, 'getRecordById', error);
        throw new Error(String(error));
      }
    },
  });
  protected readonly titles = computed((): PageTitleItem[] => [
    { key: this.kind().recordTitle ?? this.kind().title },
    ...(this.name() ? [{ value: this.name() }] : []),
    { key: '', value: '-' },
    { key: 'COMMON_BUTTONS.BUTTON_VIEW' },
  ]);
  protected readonly sections = computed(() => {
    const record = this.record.hasValue() ? this.record.value() : undefined;
    if (!record) return [];
    const isShown = ([, { when }]: [string, KindField]) => when?.(record as unknown as Values) ?? true;
    return sectionsOf(this.kind(), 'view', isShown).map(({ title, fields }) => ({
      title,
      fields: fields.map(([path, { label }]) => ({ path, label, ...this.#texts.of(this.kind(), path, record) })),
    }));
  });
  protected readonly parts = computed(() => (this.record.hasValue() ? partsOf(this.kind(), 'view', this.record.value()) : []));
  protected readonly blockContext = computed((): BlockContext => ({ mode: 'view', enterpriseId: this.context().enterprise.enterprise_id }));
  protected readonly blocks = resource({
    params: () => this.kind(),
    loader: ({ params }) =>
      Promise.all(
        Object.values(params.blocks ?? {})
          .filter((block) => block.in.includes('view'))
          .map(async (block) => ({ title: block.title, component: (await block.load()) as Type<unknown>, inputs: block.inputs ?? {} })),
      ),
  });
  protected readonly mayEdit = computed(() => !!this.kind().edit && this.#contexts.allows('EDIT', this.context()));

  /** "ACTIVATE" or "INACTIVATE", for those who may do it. */
  protected readonly statusVerb = computed(() => {
    const record = this.record.hasValue() ? (this.record.value() as StoredRecord & { status?: LookupRef }) : undefined;
    const verb = record?.status?.lookup_name === 'INACTIVE' ? 'ACTIVATE' : 'INACTIVATE';
    return record && this.kind().status && this.mode() === 'view' && this.#contexts.allows(verb, this.context()) ? verb : undefined;
  });

  protected async changeStatus(): Promise<void> {
    await this.#router.navigate([pathOf(this.kind(), 'status', this.id())]);
  }
  protected readonly blockInputs = (inputs: Readonly<Record<string, unknown>>) => ({
    ...inputs,
    mode: 'view',
    record: this.record.value(),
  });
}
