/*
 * Shows which statistics are enabled on each page, as a list that can be swapped for one working
 * table of all the enterprise's settings. Opening the table reads the rows afresh; edits then stay
 * in the component until they are submitted. Saving sends the deletions first, then new and
 * changed rows one by one, and collects failures instead of stopping. If a row was changed by
 * somebody else meanwhile, both changes are joined against the version first read. With failures
 * the table stays open with what is left to send, otherwise the list returns.
 */
import { Component, DestroyRef, inject, signal, viewChild } from '@angular/core';
import { TranslatePipe } from '@ngx-translate/core';
import { statNames, statSetting, type StatSetting } from '../../../domain/reports/statistics/stat-setting.ts';
import { lines } from '../../../domain/records/fields.ts';
import { CHANGED_MEANWHILE } from '../../../domain/records/rules.ts';
import { Analytics } from '../../core/analytics.ts';
import { Dialogs } from '../../core/dialogs/dialogs.ts';
import { LoggerService } from '../../core/logger.ts';
import { AppRouteReuseStrategy } from '../../core/navigation/route-reuse.ts';
import { UiUtilsService } from '../../core/notices/ui-utils.ts';
import { RecordLookups } from '../../core/records/record-lookups.ts';
import { Collections } from '../../core/rest/collections.ts';
import { ApiError, parseApiError } from '../../core/rest/api-error.ts';
import { Refusals } from '../../core/rest/refusals.ts';
import { RightsService } from '../../core/rights/rights-service.ts';
import { ButtonComponent } from '../../framework/controls/button.component.ts';
import type { Values } from '../../framework/forms/form-field.ts';
import { joinedValues, type Versions } from '../../framework/forms/joined-changes.ts';
import { UnsavedInput } from '../../core/navigation/unsaved-input.ts';
import type { HeaderItemClickEvent } from '../../framework/header/page-header-items.ts';
import { PageheaderComponent } from '../../framework/header/page-header.component.ts';
import { LineTableComponent } from '../../framework/lines/line-table.component.ts';
import type { LinesDeclaration } from '../../framework/lines/lines-declaration.ts';
import { RecordListComponent } from '../../framework/lists/record-list.component.ts';
import { statSettings } from './stat-settings.ts';

/**
 * A row without _id hasn't been created on the server yet; updateRecord marks a saved row that was
 * edited here.
 */
type Row = Omit<StatSetting, '_id'> & { _id?: number; updateRecord?: boolean };

/**
 * How long the table stays locked after a save without failures before the list comes back.
 */
const RELOAD_MS = 3000;

/** Which statistics each page shows: a list, and a working table of all settings that is saved in one go. */
@Component({
  selector: 'app-stat-settings',
  imports: [ButtonComponent, LineTableComponent, PageheaderComponent, RecordListComponent, TranslatePipe],
  styleUrl: '../../framework/views/record-page.scss',
  styles: `
    .actions {
      justify-content: end;
    }
  `,
  template: `
    <app-pageheader
      pageName="STAT_SETTINGS"
      [pageTitle]="titles"
      [showPageHeaderItems]="!listData()"
      [showFilters]="false"
      (headerItemClick)="search($event)"
      [isEditActionEnable]="mayEdit && !listData()"
      (editClicked)="edit()"
    />
    @if (listData(); as rows) {
      <section class="card" [attr.aria-busy]="isSaving()">
        <app-line-table
          [table]="table"
          [entries]="rows"
          [viewonly]="isSaving()"
          (entriesChange)="listData.set($event); displayError.set('')"
        />
        @if (displayError()) {
          <p class="fault" role="alert">{{ displayError() | translate }}</p>
        }
        <div class="actions">
          <app-button
            label="COMMON_BUTTONS.BUTTON_CANCEL"
            [primary]="false"
            [disabled]="isSaving()"
            (buttonOnClick)="cancel()"
          />
          <app-button
            [label]="isSaving() ? 'STAT_SETTINGS.SAVING' : 'COMMON_BUTTONS.BUTTON_SUBMIT'"
            [disabled]="isSaving()"
            (buttonOnClick)="updateRecord(rows)"
          />
        </div>
      </section>
    } @else {
      <app-record-list [kind]="kind" [toolbar]="false" />
    }
  `,
})
export class StatSettingsComponent {
  readonly #client = inject(Collections).of(statSetting);
  readonly #enterprise = inject(RecordLookups).getSelcetedEnterpriseObj();
  readonly #notices = inject(UiUtilsService);
  readonly #refusals = inject(Refusals);
  readonly #dialogs = inject(Dialogs);
  readonly #logger = inject(LoggerService);
  readonly #kept = inject(AppRouteReuseStrategy);
  readonly #destroyed = inject(DestroyRef);
  /**
   * The rows as they were when editing began, by _id. They supply the version sent with an update
   * and the common base for joining two changes.
   */
  #read: ReadonlyMap<number, StatSetting> = new Map();
  /** The versions of which it was told that nothing would be left. */
  readonly #told = new Set<string | undefined>();
  /**
   * Ids of saved rows that were removed from the table and still have to be deleted on the server.
   */
  #deletions: number[] = [];

  protected readonly records = viewChild(RecordListComponent);

  protected readonly kind = statSettings;
  protected readonly titles = [{ key: 'COMMON_FIELDS.ALL' }, { key: statSettings.title, showSubMenuDisplayName: true }];
  protected readonly mayEdit = inject(RightsService).can('STAT_SETTINGS', 'EDIT');
  /** The working table, while the edit view is shown. */
  protected readonly listData = signal<readonly Row[] | undefined>(undefined);
  protected readonly displayError = signal('');
  protected readonly isSaving = signal(false);
  protected readonly table: LinesDeclaration<Row> = {
    label: 'COMMON_PAGE_TITLES.STAT_SETTINGS',
    name: 'STAT_SETTINGS.SETTING',
    core: lines({ fields: statSetting.fields!, unique: ['application.lookup_name', 'page.page_name'] }),
    fields: {
      $enterprise: {
        label: 'COMMON_PAGE_TITLES.ENTERPRISE',
        in: [],
        view: { text: () => this.#enterprise.short_name },
      },
      ...(statSettings.fields as LinesDeclaration<Row>['fields']),
    },
    columns: ['$enterprise', 'application', 'page', 'enabled_stats'],
    phone: ['application', 'page', 'enabled_stats'],
    // Only a row with a predecessor is flagged; a new one is recognised by its missing _id.
    becomes: (row, before) => (before ? { ...row, updateRecord: true } : row),
    // A row that was never saved just disappears. The void discards the number that push returns.
    removed: ({ _id }) => void (_id && this.#deletions.push(_id)),
  };

  constructor() {
    inject(Analytics).trackView('STAT_SETTINGS');
    // Lets navigation ask whether input would be lost. During a save the answer is no, though rows
    // may still be flagged.
    inject(UnsavedInput).watch(() => this.#hasChanges());
  }

  #hasChanges(): boolean {
    const rows = this.listData();
    return (
      !!rows && !this.isSaving() && (this.#deletions.length > 0 || rows.some((row) => !row._id || row.updateRecord))
    );
  }

  protected search({ type, event }: HeaderItemClickEvent): void {
    // While the working table is shown there is no list, so a search then does nothing.
    if (type.startsWith('search')) void this.records()?.state.ask({ search: String(event ?? '') });
  }

  protected async edit(): Promise<void> {
    try {
      // The state below is replaced only after the reply, so a failed read leaves the list on
      // screen.
      const { rows } = await this.#client.list([['enterprise.enterprise_id', this.#enterprise.enterprise_id]], true);
      this.#deletions = [];
      this.#read = new Map(rows.map((row) => [row._id, row]));
      this.displayError.set('');
      this.listData.set(rows);
    } catch (error) {
      this.#logger.setLoggerError('StatSettingsComponent', 'getAllRecords', error);
      this.#refusals.show(error);
    }
  }

  protected async cancel(): Promise<void> {
    // The question is put only if there is something to lose; a refusal keeps the table open.
    if (!this.#hasChanges() || (await this.#dialogs.mayDrop())) this.listData.set(undefined);
  }

  /** Somebody else may have changed the same page's settings since they were read. */
  async #update(id: number, own: Row): Promise<StatSetting> {
    const before = this.#read.get(id);
    try {
      return await this.#client.update(id, own, undefined, before?.updatedAt);
    } catch (error) {
      const { status, error: refusal } = parseApiError(error);
      if (status === 404) throw new ApiError({ status, error: { text: 'FORMS.GONE' } });
      if (refusal?.text !== CHANGED_MEANWHILE) throw error;
      // Three versions are needed to join: before tells which side changed what, own is this
      // person's row and others is what is stored now.
      const others = await this.#client.get(id, [], true);
      const versions = { before, own, others } as unknown as Versions<Values>;
      const joined = joinedValues(statSetting.fields!, versions).value as unknown as StatSetting;
      // Each has taken away what the other has left.
      if (!joined.enabled_stats.length) {
        // For example, A and B were enabled, this person removed A and the other removed B. Each
        // kept one, but joined nothing would be left.
        const [value, mine] = [others, own].map(({ enabled_stats }) => statNames(enabled_stats));
        const values = { name: own.page.page_display_name, value, own: mine };
        // The first time, the save is refused and both selections are shown. The stored version is
        // remembered, so submitting again without a further change by others goes past this point
        // and this person's selection wins. A newer version is reported anew.
        if (!this.#told.has(others.updatedAt)) {
          this.#told.add(others.updatedAt);
          throw new ApiError({ status: 409, error: { code: CHANGED_MEANWHILE, text: 'GRID.CHANGED_TO', values } });
        }
        joined.enabled_stats = own.enabled_stats;
      }
      // Sent against the version just read. If yet another change slips in between, the error goes
      // to the caller rather than into another round.
      return this.#client.update(id, joined, undefined, others.updatedAt);
    }
  }

  protected async updateRecord(rows: readonly Row[]): Promise<void> {
    if (this.isSaving()) return;
    // Returns before anything is sent, pending deletions included.
    if (!rows.length) return this.displayError.set('REFUSALS.NO_RECORD_SELECTED');
    this.isSaving.set(true);
    const failures: unknown[] = [];
    // Never rejects: a failure is logged and collected, and the fallback is returned, so the
    // remaining requests still go out.
    const send = <R>(request: Promise<R>, otherwise: R): Promise<R> =>
      request.catch((error: unknown) => {
        this.#logger.setLoggerError('StatSettingsComponent', 'updateRecord', error);
        failures.push(error);
        return otherwise;
      });
    const ids = this.#deletions;
    // Success leaves an empty list, while failure keeps the ids for the next submit.
    if (ids.length)
      this.#deletions = await send(
        this.#client.run('remove', { ids }).then(() => []),
        ids,
      );
    // Becomes the table's content if something fails. Rows that went through are replaced by the
    // server's reply, and failed ones keep their flag or missing _id, so a second submit sends
    // those again.
    const left: Row[] = [];
    for (const row of rows) {
      // The two bookkeeping fields are split off so that they aren't sent among the values.
      const { _id, updateRecord, ...values } = row;
      if (!_id) left.push(await send<Row>(this.#client.create({ ...values, enterprise: this.#enterprise }), row));
      else left.push(updateRecord ? await send<Row>(this.#update(_id, values), row) : row);
    }
    // Kept lists hold the tiles of the former settings.
    this.#kept.clearAllRoutesCache();
    // Only the first failure is shown, though each has been logged. Unlocking the table lets the
    // person correct it and submit again.
    if (failures.length) {
      this.isSaving.set(false);
      this.listData.set(left);
      return this.#refusals.show(failures[0]);
    }
    // The table remains locked during the wait because isSaving is still true. If the page has
    // already been left, there is nothing to wait for.
    if (!this.#destroyed.destroyed) await new Promise((done) => setTimeout(done, RELOAD_MS));
    this.isSaving.set(false);
    this.listData.set(undefined);
    this.#notices.displaytoastMessage('COMMON_TOAST_MESSAGES.TOAST_SUCCESS_EDIT');
  }
}
