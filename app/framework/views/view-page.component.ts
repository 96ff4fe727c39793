import { Component, computed, inject, Injector, input, resource, runInInjectionContext, signal } from '@angular/core';
import { takeUntilDestroyed } from '@angular/core/rxjs-interop';
import { ActivatedRoute } from '@angular/router';
import { TranslatePipe } from '@ngx-translate/core';
import { filter } from 'rxjs';
import type { StoredRecord } from '../../../domain/records/references.ts';
import { Analytics } from '../../core/analytics.ts';
import { DangerDirective } from '../../core/dialogs/danger.directive.ts';
import { LoggerService } from '../../core/logger.ts';
import { UnsavedInput } from '../../core/navigation/unsaved-input.ts';
import { parseApiError } from '../../core/rest/api-error.ts';
import { Collections } from '../../core/rest/collections.ts';
import { SocketService } from '../../core/sockets/socket-service.ts';
import { MediaUrls } from '../../core/sync/media-urls.ts';
import { PageCacheSettings } from '../../core/sync/page-cache-settings.ts';
import { TextForms } from '../../core/texts/text-forms.ts';
import { Screen } from '../../core/screen.ts';
import { type Offer, valueFor } from '../actions/offers.ts';
import { isDirection, isSwitch, presetOf } from '../actions/presets.ts';
import { RecordActions } from '../actions/record-actions.ts';
import { ButtonComponent } from '../controls/button.component.ts';
import { FormLayoutComponent } from '../forms/form-layout.component.ts';
import { FormStore } from '../forms/form-store.ts';
import { isField, type LayoutEntry } from '../forms/layout.ts';
import { loadAhead } from '../forms/lazy-controls.ts';
import type { PageTitleItem } from '../header/page-header-items.ts';
import { FormFields } from '../kinds/form-fields.ts';
import type { Kind } from '../kinds/kind.ts';
import { PageContexts } from '../kinds/page-context.ts';
import { ListRows } from '../lists/list-rows.ts';
import { ReferenceNames } from '../references/reference-names.ts';
import type { ListRow } from '../table/list-row.ts';
import { StatusChangeComponent } from '../status/status-change.component.ts';
import { FieldTexts } from './field-texts.ts';
import { RecordHeaderComponent } from './record-header.component.ts';
import { RecordHistoryComponent } from './record-history.component.ts';
import { RecordUnreadComponent } from './record-unread.component.ts';

/** One record to read: its fields, its blocks and its history. */
@Component({
  selector: 'app-view-page',
  imports: [
    ButtonComponent,
    DangerDirective,
    FormLayoutComponent,
    RecordHeaderComponent,
    RecordHistoryComponent,
    RecordUnreadComponent,
    StatusChangeComponent,
    TranslatePipe,
  ],
  providers: [ListRows, RecordActions],
  templateUrl: './view-page.component.html',
  styleUrl: './record-page.scss',
})
export class ViewPageComponent {
  readonly kind = input.required<Kind<StoredRecord>>();
  readonly id = input.required<string>();
  /** On its status page, a record is shown with what changes its status. */
  readonly mode = input<'view' | 'status'>('view');
  readonly #route = inject(ActivatedRoute);
  readonly #collections = inject(Collections);
  readonly #contexts = inject(PageContexts);
  readonly #logger = inject(LoggerService);
  readonly #fields = inject(FormFields);
  readonly #titles = inject(TextForms);
  readonly #analytics = inject(Analytics);
  readonly #injector = inject(Injector);
  readonly #rows = inject(ListRows);
  readonly #values = inject(FieldTexts);
  readonly #references = inject(ReferenceNames);
  readonly #media = inject(MediaUrls);
  readonly #changes = inject(PageCacheSettings);
  readonly #input = inject(UnsavedInput);
  #readAt = 0;

  protected readonly context = computed(() => this.#contexts.of(this.kind(), this.#route));
  protected readonly name = signal('');
  /** How the record looks in its list. They come together, so that the head doesn't grow above what can be pressed. */
  protected readonly face = signal<ListRow | undefined>(undefined);
  protected readonly record = resource({
    params: () => ({ kind: this.kind(), id: this.id() }),
    loader: async ({ params: { kind, id } }) => {
      this.#readAt = Date.now();
      if (kind.view?.track) this.#analytics.trackView(kind.view.track);
      loadAhead(this.#fields.layout(kind, 'view'), 'view');
      try {
        const record = await this.#collections
          .of(kind.core)
          .get(id, [['enterprise.enterprise_id', this.context().enterprise.enterprise_id]], true);
        const face = await this.#rows.faceOf(record, this.context()).catch(() => undefined);
        const { title } = kind.view ?? {};
        const named = this.#references.nameOf(kind.core, record);
        this.#titles.setCurrentPageTitle(named, id);
        this.name.set(title ? await runInInjectionContext(this.#injector, () => title(record, this.context())) : named);
        this.face.set(face);
        this.form.load({ ...record });
        runInInjectionContext(this.#injector, () => kind.view?.opened?.(record, this.context()));
        return record;
      } catch (error) {
        this.#logger.setLoggerError(kind.logAs ?? `${kind.core.path}.view`, 'getRecordById', error);
        // Of what somebody may no longer open, the head says nothing either.
        if ([403, 404].includes(parseApiError(error).status)) {
          this.name.set('');
          this.face.set(undefined);
        }
        throw error;
      }
    },
  });
  protected readonly titles = computed((): PageTitleItem[] => [
    { key: this.kind().recordTitle ?? this.kind().title },
    ...(this.name() ? [{ value: this.name() }] : []),
    { key: '', value: '-' },
    {
      key:
        this.kind().view?.label ?? `COMMON_BUTTONS.BUTTON_${(this.mode() === 'status' && this.direction()) || 'VIEW'}`,
    },
  ]);
  protected readonly layout = computed(() => {
    const layout = this.#fields.layout(this.kind(), 'view');
    const picture = this.face()?.imageDisplay;
    if (!picture) return layout;
    // The head shows the record's face, and opens it.
    const face = this.#media.imageManipulation(picture);
    const isFace = (entry: LayoutEntry) =>
      isField(entry) &&
      entry.spec?.kind === 'image' &&
      (entry.frame ?? 'square') === 'square' &&
      this.#values.of(entry, this.form).picture === face;
    return layout.filter((entry) => !isFace(entry));
  });
  protected readonly form: FormStore = new FormStore({}, () => ({
    ...this.context(),
    mode: 'view',
    record: this.record.hasValue() ? { ...this.record.value() } : undefined,
  }));

  protected readonly actions = inject(RecordActions);
  protected readonly isPhone = inject(Screen).phoneWindow;
  protected readonly error = signal('');
  protected readonly loaded = computed(() => (this.record.hasValue() ? this.record.value() : undefined));
  readonly #offers = computed(() => {
    const record = this.loaded();
    return record ? this.actions.offered('view', record) : [];
  });
  readonly #inView = computed(() => (this.mode() === 'view' ? this.#offers() : []));
  protected readonly edit = computed(() => this.#inView().find(({ name }) => name === 'EDIT'));
  /** On phones, editing and the status change stand in the sheet; what the page is about stays in sight. */
  protected readonly inSheet = computed(() =>
    this.#inView().filter(({ name }) => name !== 'BACK' && presetOf(this.kind(), name)),
  );
  protected readonly buttons = computed(() => {
    const offers = this.#inView().filter(
      (offer) => offer !== this.edit() && !(this.isPhone() && this.inSheet().includes(offer)),
    );
    // Nobody should delete a record while reaching for something else.
    return offers.toSorted((a, b) => Number(a.name === 'DELETE') - Number(b.name === 'DELETE'));
  });
  protected isPrimary({ name, steps: { primary } }: Offer, isFirst: boolean): boolean {
    return primary === undefined
      ? isFirst && this.buttons().length > 1 && !isSwitch(name) && !['CANCELLED', 'INACTIVATE'].includes(name)
      : valueFor(primary, this.loaded()!, this.context());
  }
  /** The one change of status that this person can make to this record. */
  protected readonly direction = computed(() => {
    const record = this.loaded();
    const listed = record ? this.actions.offered('table', record) : [];
    return [...this.#offers(), ...listed].map(({ name }) => name).find(isDirection);
  });

  constructor() {
    this.actions.attach({
      context: this.context,
      changed: () => this.record.reload(),
      showError: (line) => this.error.set(line),
    });
    const isRead = () => this.mode() === 'view' && !this.#input.isThere();
    inject(Screen)
      .turnedTo.pipe(
        filter(() => isRead() && this.record.hasValue()),
        takeUntilDestroyed(),
      )
      .subscribe(() => void this.#followOthers());
    inject(SocketService)
      .accessChanged.pipe(filter(isRead), takeUntilDestroyed())
      .subscribe(() => this.record.reload());
  }

  async #followOthers(): Promise<void> {
    const { kind, enterprise } = this.context();
    const page = kind.core.page ?? kind.page;
    // Without a connection the page stays as it is.
    if (await this.#changes.hasChangedSince(page, enterprise.enterprise_id, this.#readAt).catch(() => false))
      this.record.reload();
  }
}
