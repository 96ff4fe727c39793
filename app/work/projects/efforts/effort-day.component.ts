import { Component, computed, inject, input, linkedSignal, resource, untracked, viewChild } from '@angular/core';
import { toSignal } from '@angular/core/rxjs-interop';
import { ActivatedRoute, Router } from '@angular/router';
import { TranslatePipe } from '@ngx-translate/core';
import { isRejection } from '../../../../domain/records/action-history.ts';
import { sumOf } from '../../../../domain/records/amounts.ts';
import {
  hoursIn,
  lineKeyOf,
  lineNameOf,
  lineTotalOf,
  sheetFault,
  type SheetLine,
} from '../../../../domain/work/projects/efforts/day-sheet.ts';
import {
  type EffortLog,
  effortLog,
  LONGEST_LINE_COMMENT,
} from '../../../../domain/work/projects/efforts/effort-log.ts';
import { shownPlainly } from '../../../../domain/records/written-number.ts';
import { isIn } from '../../../../domain/work/workforce/time-record.ts';
import { amountSample, figureText } from '../../../core/amounts.ts';
import { LookupNames } from '../../../core/configuration/lookup-names.ts';
import { DatesService } from '../../../core/dates/dates-service.ts';
import { LoggerService } from '../../../core/logger.ts';
import { PageNavigation } from '../../../core/navigation/page-navigation.ts';
import type { Draft } from '../../../framework/forms/form-context.ts';
import { FormLayoutComponent } from '../../../framework/forms/form-layout.component.ts';
import { FormStore } from '../../../framework/forms/form-store.ts';
import { FormComponent } from '../../../framework/forms/form.component.ts';
import type { Layout } from '../../../framework/forms/layout.ts';
import { EditGridComponent } from '../../../framework/grid/edit-grid.component.ts';
import type { CellChange, GridColumn, RowHead } from '../../../framework/grid/grid.ts';
import { refuseOvertaken } from '../../../framework/grid/overtaken-cells.ts';
import { InterruptedInput } from '../../../core/navigation/interrupted-input.ts';
import { UnsavedInput } from '../../../core/navigation/unsaved-input.ts';
import type { PageTitleItem } from '../../../framework/header/page-header-items.ts';
import { PageheaderComponent } from '../../../framework/header/page-header.component.ts';
import { FormFields } from '../../../framework/kinds/form-fields.ts';
import type { Kind } from '../../../framework/kinds/kind.ts';
import { PageContexts } from '../../../framework/kinds/page-context.ts';
import { RecordUnreadComponent } from '../../../framework/views/record-unread.component.ts';
import { presetEmployee } from '../../workforce/time-record-fields.ts';
import { EffortLogsService, type LoggedDay } from './effort-logs-service.ts';

type Row = SheetLine & { TotHrs: string };

/** What was typed, and for whose day. */
interface TypedHours {
  readonly of: Draft<Pick<EffortLog, 'work_resource' | 'effort_log_date'>>;
  readonly typed: Readonly<Record<string, Partial<SheetLine>>>;
}

const SAVE = 'WORK_EFFORT_LOGS.SAVE_DRAFT';

const locked = ({ log }: SheetLine) => log?.may?.edit === false;
const hours = { class: 'text-end', width: 96, inputMode: 'decimal', locked } as const;
const comment = { width: 240, multiline: true, maxLength: LONGEST_LINE_COMMENT, locked };

const COLUMNS: readonly GridColumn<Row>[] = [
  {
    ...hours,
    field: 'hours_b',
    header: 'NEW_VARIABLES.WORK_BILLABLE_HOURS',
    isFaulty: ({ hours_b }) => Number.isNaN(hoursIn(hours_b)),
  },
  {
    ...hours,
    field: 'hours_nb',
    header: 'NEW_VARIABLES.WORK_NONBILLABLE_HOURS',
    isFaulty: ({ hours_nb }) => Number.isNaN(hoursIn(hours_nb)),
  },
  { ...hours, field: 'TotHrs', header: 'NEW_VARIABLES.WORK_TOTAL_HOURS', locked: true, leading: true },
  { ...comment, field: 'work_done_comment', header: 'WORK_EFFORT_LOGS.WORK_PERFORMED' },
  { ...comment, field: 'internal_comment', header: 'WORK_EFFORT_LOGS.WORK_INTERNAL_COMMENT' },
];

/** The create and the edit page of effort logs: one person's day, with a line for each of their tasks and tickets. */
@Component({
  selector: 'app-effort-day',
  imports: [
    EditGridComponent,
    FormComponent,
    FormLayoutComponent,
    PageheaderComponent,
    RecordUnreadComponent,
    TranslatePipe,
  ],
  templateUrl: './effort-day.component.html',
  styleUrls: ['../../../framework/views/record-page.scss', './effort-day.component.scss'],
  host: { class: 'whole-form' },
})
export class EffortDayComponent {
  readonly kind = input.required<Kind<EffortLog>>();
  readonly mode = input.required<'create' | 'edit'>();
  readonly id = input<string>();
  readonly #route = inject(ActivatedRoute);
  readonly #service = inject(EffortLogsService);
  readonly #contexts = inject(PageContexts);
  readonly #fields = inject(FormFields);
  readonly #names = inject(LookupNames);
  readonly #navigation = inject(PageNavigation);
  readonly #logger = inject(LoggerService);
  readonly #interrupted = inject(InterruptedInput);
  readonly #today = inject(DatesService).today();
  readonly #sample = amountSample();
  readonly #chosenDay = toSignal(this.#service.currentMessage);
  /** The person whose calendar led here. */
  readonly #chosenId = inject(Router).currentNavigation()?.extras.state?.['work_resource_id'] as number | undefined;

  protected readonly context = computed(() => this.#contexts.of(this.kind(), this.#route));
  protected readonly form: FormStore<EffortLog> = new FormStore<EffortLog>({}, () => {
    const { parent, enterprise } = this.context();
    return { parent, enterprise, mode: this.mode() };
  });
  readonly #layout = computed(() => this.#fields.layout(this.kind(), this.mode()) as Layout<EffortLog>);
  protected readonly layout = computed(() => this.#layout().filter(({ section }) => !section));
  protected readonly employment = computed(() => this.#layout().filter(({ section }) => section));
  protected readonly titles = computed((): PageTitleItem[] => [
    ...(this.context().parentName ? [{ value: this.context().parentName }, { key: '', value: '-' }] : []),
    { key: this.kind().title },
    { key: '', value: '-' },
    { key: `COMMON_BUTTONS.BUTTON_${this.mode().toUpperCase()}` },
  ]);
  protected readonly loaded = resource({
    params: () => ({ id: this.id() }),
    loader: ({ params }) => untracked(() => this.#logged('getRecordById', this.#load(params.id))),
  });

  protected readonly day = computed(
    () => {
      const { work_resource, effort_log_date: day } = this.form.values();
      return work_resource && day ? { resourceId: work_resource.work_resource_id, day } : undefined;
    },
    { equal: (a, b) => a?.resourceId === b?.resourceId && a?.day === b?.day },
  );
  protected readonly sheet = resource({
    params: this.day,
    loader: ({ params }) => this.#logged('getWorkEffortLogsDetailsTask', this.#readSheet(params)),
  });
  /** By line. It outlasts a corrected date, but not the choice of another person. */
  readonly #typed = linkedSignal<number | undefined, Readonly<Record<string, Partial<SheetLine>>>>({
    source: computed(() => this.form.values().work_resource?.work_resource_id),
    computation: (id) => {
      const { of, typed = {} } = this.#interrupted.find<TypedHours>('hours') ?? {};
      return of?.work_resource?.work_resource_id === id ? typed : {};
    },
  });
  readonly #day = computed(() =>
    (this.sheet.hasValue() ? this.sheet.value() : []).map((stored): Row => {
      const line = { ...this.#written(stored), ...(!locked(stored) && this.#typed()[lineKeyOf(stored)]) };
      return { ...line, TotHrs: this.#own(lineTotalOf(line)) };
    }),
  );
  protected readonly rows = computed(() => {
    const only = this.#route.snapshot.data['isProjectView'] ? this.form.values().work_project : undefined;
    return this.#day().filter(({ work_project }) => !only || work_project.work_project_id === only.work_project_id);
  });
  protected readonly total = computed(() =>
    figureText(sumOf(this.#day().flatMap((line) => [hoursIn(line.hours_b), hoursIn(line.hours_nb)]))),
  );
  protected readonly rejections = computed(() =>
    [...new Set(this.rows().map(({ log }) => log))].flatMap((log) => {
      const answer = log && isIn(log, 'REJECTED') ? log.effort_log_actions.at(-1) : undefined;
      return isRejection(answer?.action_taken)
        ? { project: log!.work_project.work_project_short_name, comment: answer!.action_comment }
        : [];
    }),
  );

  private readonly grid = viewChild(EditGridComponent);
  protected readonly save = SAVE;
  protected readonly columns = COLUMNS;
  protected readonly head: RowHead<Row> = {
    header: 'WORK_EFFORT_LOGS.NAME_AND_PROJECT',
    key: lineKeyOf,
    name: lineNameOf,
    note: ({ work_project, log }) =>
      [work_project.work_project_short_name, log && this.#names.lookupLanguageTranslations(log.status.lookup_id)]
        .filter(Boolean)
        .join(' · '),
  };

  constructor() {
    const isTyped = () => Object.keys(this.#typed()).length > 0;
    inject(UnsavedInput).watch(isTyped);
    this.#interrupted.watch(() => {
      const { work_resource, effort_log_date } = this.form.values();
      const left: TypedHours = { of: { work_resource, effort_log_date }, typed: this.#typed() };
      return isTyped() ? ['hours', left] : undefined;
    });
  }

  protected type({ row, field, value }: CellChange<Row>): void {
    const key = lineKeyOf(row);
    this.form.error.set('');
    this.#typed.update((typed) => ({ ...typed, [key]: { ...typed[key], [field]: value } }));
  }

  protected async submit(button: string): Promise<void> {
    const open = () => this.rows().filter((line) => !locked(line));
    const isNew = this.mode() === 'create';
    const isStored = await this.form.submit({
      rules: [
        () => {
          const fault = this.rows().length && !open().length ? 'EFFORT_LOG_LOCKED' : sheetFault(open());
          return fault && `VALIDATION_MESSAGES.${fault}`;
        },
      ],
      send: async () => {
        await this.#renewSheet(this.day()!);
        return this.#service.saveDay(this.day()!, open(), button === SAVE ? 'CREATED' : 'SUBMITTED');
      },
      toast: () => this.#reopened(button) ?? `COMMON_TOAST_MESSAGES.TOAST_SUCCESS_${isNew ? 'CREATE' : 'EDIT'}`,
      log: [this.#source(), isNew ? 'createRecord' : 'updateRecord'],
      exit: () => {
        this.#typed.set({});
        this.#navigation.changeEvent(this.kind().module);
        return this.leave();
      },
    });
    if (!isStored) this.grid()?.focusFault();
  }

  /** What becomes of hours that were sent or answered before. */
  #reopened(button: string): string | undefined {
    const known = button === SAVE ? ['SUBMITTED', 'APPROVED', 'REJECTED'] : ['APPROVED'];
    const isReopened = this.sheet.value()!.some((stored) => {
      const typed = Object.entries(this.#typed()[lineKeyOf(stored)] ?? {});
      const written = this.#written(stored);
      return (
        stored.log &&
        !locked(stored) &&
        isIn(stored.log, ...known) &&
        typed.some(([name, value]) => value !== written[name as keyof SheetLine])
      );
    });
    return isReopened ? `TIME_RECORDS.${button === SAVE ? 'DRAFT_AGAIN' : 'SENT_AGAIN'}` : undefined;
  }

  /** The day is sent whole: hours that a project's leader has logged for the person meanwhile must be in it. */
  async #renewSheet(day: LoggedDay): Promise<void> {
    const [read, stored] = [this.sheet.value()!, await this.#readSheet(day)];
    this.sheet.set(stored);
    const rowsOf = (lines: readonly SheetLine[]) =>
      new Map(lines.map((line) => [lineKeyOf(line), this.#written(line)]));
    refuseOvertaken(this.#typed(), rowsOf(read), rowsOf(stored), (key) => {
      const line = rowsOf(read).get(key);
      return line ? lineNameOf(line) : '';
    });
  }
  #readSheet(day: LoggedDay): Promise<SheetLine[]> {
    const { enterprise_id } = this.form.values().enterprise ?? this.context().enterprise;
    return this.#service.sheet(enterprise_id, day);
  }

  /** The calendar comes back with its person and month. */
  protected leave(): Promise<void> {
    return this.#navigation.returnOr(this.context().pathTo('list', this.form.values() as EffortLog));
  }

  async #load(id: string | undefined): Promise<true> {
    const { parentValues, enterprise } = this.context();
    if (id) this.form.load(await this.#service.get(id));
    else
      this.form.load({
        effort_log_date: this.#chosenDay()?.toISOString() ?? this.#today,
        ...('work_resource' in parentValues
          ? parentValues
          : await this.form.follow(() => presetEmployee(effortLog, enterprise, this.#chosenId))),
        ...this.#interrupted.find<TypedHours>('hours')?.of,
      });
    return true;
  }

  async #logged<T>(operation: string, read: Promise<T>): Promise<T> {
    try {
      return await read;
    } catch (error) {
      this.#logger.setLoggerError(this.#source(), operation, error);
      throw error;
    }
  }

  /** Hours are stored with a point, and written as the person writes numbers. */
  #own(hours: string): string {
    return shownPlainly(hours, this.#sample);
  }
  #written(line: SheetLine): SheetLine {
    return { ...line, hours_b: this.#own(line.hours_b), hours_nb: this.#own(line.hours_nb) };
  }
  #source(): string {
    return this.mode() === 'create' ? 'EffortLogCreateComponent' : 'EffortLogEditComponent';
  }
}
