import { afterRenderEffect, Component, computed, inject, input, signal, untracked, viewChildren } from '@angular/core';
import { TranslatePipe } from '@ngx-translate/core';
import { ONLY_NUMBERS } from '../../../domain/sports/statistics/figure-values.ts';
import { hasOnlyInactiveMembers, type SheetRow } from '../../../domain/sports/statistics/stats-sheet.ts';
import type { StarCard } from '../../../domain/sports/teams/squad-member.ts';
import { PageNavigation } from '../../core/navigation/page-navigation.ts';
import { Screen } from '../../core/screen.ts';
import { TextForms } from '../../core/texts/text-forms.ts';
import { FormStore } from '../../framework/forms/form-store.ts';
import { FormComponent } from '../../framework/forms/form.component.ts';
import { EditGridComponent } from '../../framework/grid/edit-grid.component.ts';
import type { CellChange, RowHead } from '../../framework/grid/grid.ts';
import { UnsavedInput } from '../../core/navigation/unsaved-input.ts';
import { PageheaderComponent } from '../../framework/header/page-header.component.ts';
import { ListNoticeComponent } from '../../framework/table/list-notice.component.ts';
import { RecordUnreadComponent } from '../../framework/views/record-unread.component.ts';
import { pictureAt } from '../teams/pictures.ts';
import { CategoryTabsComponent } from './category-tabs.component.ts';
import { StatsEntryRights } from './entry-rights.ts';
import { MatchSheets } from './match-sheets.ts';
import { gridColumnsOf, IN_STATS } from './stats-columns.ts';

const cardOf = ({ member }: SheetRow) => member.star_profile_id as StarCard;

/** The statistics page of every sport. Who may not enter figures reads them. */
@Component({
  selector: 'app-stats-entry',
  imports: [
    CategoryTabsComponent,
    EditGridComponent,
    FormComponent,
    ListNoticeComponent,
    PageheaderComponent,
    RecordUnreadComponent,
    TranslatePipe,
  ],
  templateUrl: './stats-entry.component.html',
  styleUrls: ['../../framework/views/record-page.scss', './statistics.scss'],
  styles: ':host { max-width: none; }',
  host: { class: 'whole-form' },
})
export class StatsEntryComponent {
  readonly #navigation = inject(PageNavigation);
  readonly #rights = inject(StatsEntryRights);
  readonly #forms = inject(TextForms);
  protected readonly isPhone = inject(Screen).phoneWindow;

  readonly eventId = input<string>();
  readonly eventName = input<string>();

  protected readonly sheets = new MatchSheets(computed(() => parseInt(this.eventId() ?? '', 10) || undefined));
  protected readonly form = new FormStore();
  protected readonly pageTitle = computed(() => [
    { key: 'COMMON_PAGE_TITLES.TOURNAMENT_EVENT', value: this.eventName() ?? this.sheets.match()?.iot_event_name },
    { key: '', value: '-' },
    { key: 'COMMON_BLOCK_TITLES.STATS', value: '' },
  ]);
  protected readonly mayEnter = computed(() => this.#rights.mayEnter(this.sheets.match()?.sport_id._id));
  private readonly grids = viewChildren(EditGridComponent);
  readonly #seeksFault = signal(false);
  protected readonly isSubmitButtonDisabled = computed(() => hasOnlyInactiveMembers(this.sheets.sides()));
  protected readonly columns = computed(() => gridColumnsOf(this.sheets.figures()!, this.sheets.selectedStatTab()));
  protected readonly head: RowHead<SheetRow> = {
    header: 'SPORTS_STATS.PLAYER_NAME',
    key: ({ key }) => key,
    name: (row) => this.#forms.changeUserNameFormat(cardOf(row)),
    note: ({ member }) => member.player_role,
    avatar: (row) => ({ picture: pictureAt(cardOf(row).user_image_path, cardOf(row).user_image_name) }),
  };

  constructor() {
    inject(UnsavedInput).watch(() => this.sheets.changed().length > 0);
    // Its category may have to be read first.
    afterRenderEffect(() => {
      const grids = this.grids();
      if (this.#seeksFault() && this.sheets.teams() && untracked(() => grids.some((grid) => grid.focusFault())))
        this.#seeksFault.set(false);
    });
  }

  protected type({ row, field, value }: CellChange<SheetRow>): void {
    this.sheets.type(row, field.slice(IN_STATS.length), value);
  }

  protected async createRecord(): Promise<void> {
    let isNew = false;
    await this.form.submit({
      rules: [() => (this.sheets.faulty() === undefined ? undefined : ONLY_NUMBERS)],
      send: async () => (isNew = await this.sheets.createRecord()),
      // Sending reads the latest figures anew.
      renew: async () => true,
      toast: () => `COMMON_TOAST_MESSAGES.TOAST_SUCCESS_${isNew ? 'CREATE' : 'EDIT'}`,
      codes: { 500: 'SPORTS_STATS.NOT_SAVED' },
      log: ['StatsEntryComponent', 'createRecord'],
      exit: () => this.cancel(),
    });
    const faulty = this.sheets.faulty();
    if (faulty === undefined) return;
    this.sheets.selectedStatTab.set(faulty);
    this.#seeksFault.set(true);
  }
  protected cancel(): Promise<void> {
    return this.#navigation.returnOr(`/sports/sporttournamenteventview/view/${this.eventId()}`);
  }
}
