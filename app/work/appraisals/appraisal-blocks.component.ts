/*
 * Shows an appraisal as one block for each level the reader may see, with a separate block for
 * each project leader's part. Stored answers sit in `#appraisal` and `parts`, typed ones in
 * `#typed`, and `blocks` lays the second over the first for display. Saving and confirming both
 * read the stored state again before they send, so that changes by other raters are noticed. One
 * form store serves the whole accordion, and `sent` remembers which block it was last used for.
 * The page is left after a confirmation, or after a save once nothing typed remains.
 */
import {
  afterRenderEffect,
  Component,
  computed,
  ElementRef,
  inject,
  input,
  linkedSignal,
  resource,
  signal,
} from '@angular/core';
import { TranslatePipe } from '@ngx-translate/core';
import { isUnchanged } from '../../../domain/records/rules.ts';
import { openStep, ratersAt, STEPS } from '../../../domain/work/appraisals/appraisal-steps.ts';
import { isAt, type Level, LEVELS } from '../../../domain/work/appraisals/appraisal-template.ts';
import type {
  AppraisalElementRating,
  WorkAppraisal,
  WorkAppraisalPL,
} from '../../../domain/work/appraisals/appraisal.ts';
import type { WorkResourceRef } from '../../../domain/work/workforce/work-resource.ts';
import { LookupNames } from '../../core/configuration/lookup-names.ts';
import { DatesService } from '../../core/dates/dates-service.ts';
import { PageNavigation } from '../../core/navigation/page-navigation.ts';
import { UnsavedInput } from '../../core/navigation/unsaved-input.ts';
import { RecordActions } from '../../framework/actions/record-actions.ts';
import { ButtonComponent } from '../../framework/controls/button.component.ts';
import type { Mode } from '../../framework/forms/form-context.ts';
import type { Values } from '../../framework/forms/form-field.ts';
import { FormStore } from '../../framework/forms/form-store.ts';
import { refuseOvertaken } from '../../framework/grid/overtaken-cells.ts';
import { RecordUnreadComponent } from '../../framework/views/record-unread.component.ts';
import { AppraisalRowsComponent, type RowChange } from './appraisal-rows.component.ts';
import { WorkAppraisalsService } from './appraisals-service.ts';

/** Each block's title, and its name in the log. */
const ROLES: Readonly<Record<Level, readonly [label: string, logged: string]>> = {
  SELF: ['WORK_APPROVAL_SETTINGS.WORK_SELF', ''],
  PROJECT_LEADER: ['WORK_APPRAISALS.PROJECT_LEADER', 'PL'],
  SUPERVISOR: ['WORK_APPROVAL_SETTINGS.WORK_SUPERVISOR', 'SU'],
  BU_HEAD: ['COMMON_FIELDS.WORK_DEPARTMENT_HEAD', 'BU'],
  APPRAISAL_COMMITTEE: ['WORK_APPRAISALS.WORK_APPRAISAL_COMMITTEE', 'AT'],
};

/**
 * One section of the accordion as it is stored, without typed answers. `part` is set only for
 * project leaders; its presence decides which collection is read again, saved to and confirmed.
 */
interface Block {
  /**
   * The level's name, or `part-` and the id of the part, as one appraisal can have several parts
   * at the same level. Typed answers, folding and `sent` are all filed under it.
   */
  readonly key: string;
  readonly level: Level;
  readonly part?: WorkAppraisalPL;
  readonly rows: readonly AppraisalElementRating[];
  readonly raters: readonly WorkResourceRef[];
  readonly confirmedOn?: string;
  /** The reader may fill it in and confirm it now. */
  readonly isOwn: boolean;
}

/** The accordion of an appraisal: a block is filled in on the rating page and confirmed on the view. */
@Component({
  selector: 'app-appraisal-blocks',
  imports: [AppraisalRowsComponent, ButtonComponent, RecordUnreadComponent, TranslatePipe],
  templateUrl: './appraisal-blocks.component.html',
  styleUrl: './appraisal-blocks.component.scss',
  // The blocks store and watch what is typed themselves: the form around them must not wait for it, too.
  host: { '(entered)': '$event.stopPropagation()' },
})
export class AppraisalBlocksComponent {
  readonly record = input.required<WorkAppraisal>();
  readonly mode = input.required<Mode>();
  /** Where the page leads when it was opened directly. */
  readonly list = input.required<string>();
  readonly #service = inject(WorkAppraisalsService);
  readonly #navigation = inject(PageNavigation);
  readonly #dates = inject(DatesService);
  readonly #names = inject(LookupNames);

  protected readonly form = new FormStore();
  /** Other raters of the same step may have changed it since the page was opened. */
  readonly #appraisal = linkedSignal(this.record);
  /**
   * Loaded anew when the record input changes. `#readAgain` also sets its value directly, so the
   * blocks follow a later read without a reload.
   */
  protected readonly parts = resource({
    params: this.record,
    loader: ({ params }) => this.#service.getPLAppraisals(params),
  });
  protected readonly isRating = computed(() => this.mode() === 'edit');
  /** The view's own actions: its pen is out of sight from a block far down the page. */
  protected readonly actions = inject(RecordActions, { optional: true });
  /**
   * Nothing on the rating page itself; on the view it is the EDIT action, if the record offers one
   * to this reader.
   */
  protected readonly edit = computed(() =>
    this.isRating() ? undefined : this.actions?.offered('view', this.record()).find(({ name }) => name === 'EDIT'),
  );
  /** The block whose button was pressed last. */
  protected readonly sent = signal('');
  /**
   * Holds only what was folded or unfolded explicitly. A key that is missing falls back to the
   * default in `blocks`: open, except for a project leader's part that is not the reader's own.
   */
  protected readonly unfolded = signal<Readonly<Record<string, boolean>>>({});
  /** What was typed, by the block and the place of its row. */
  readonly #typed = signal<Readonly<Record<string, Readonly<Record<number, RowChange['changes']>>>>>({});

  /**
   * Typed changes are spread over the stored row at the same place. With `{ SELF: { 2: {
   * rating_value } } }` only the third row of the SELF block gets another rating, and its response
   * stays as stored. An appraisal without `may` gives no blocks.
   */
  protected readonly blocks = computed(() =>
    (this.#appraisal().may?.see ?? [])
      .flatMap((level) => this.#blocksAt(level))
      .map((block) => ({
        ...block,
        rows: block.rows.map((row, place) => ({ ...row, ...this.#typed()[block.key]?.[place] })),
        role: ROLES[block.level][0],
        names: block.raters.map((one) => one.work_resource_name).join(', '),
        date: block.confirmedOn && this.#dates.dbTimezoneFormat(block.confirmedOn),
        state: this.#stateOf(block),
        isUnfolded: this.unfolded()[block.key] ?? (!block.part || block.isOwn),
      })),
  );

  constructor() {
    // Lets the page know of answers that were typed but not saved yet.
    inject(UnsavedInput).watch(() => this.#hasUnsaved());
    // Anyone who has a block to fill in or to confirm starts there, below the summaries and the earlier steps.
    const host = inject<ElementRef<HTMLElement>>(ElementRef).nativeElement;
    // Waits for the parts, because a project leader's own block does not exist before they are
    // loaded.
    afterRenderEffect(() => this.parts.hasValue() && host.querySelector('.own')?.scrollIntoView({ block: 'nearest' }));
  }

  protected fold(key: string, isUnfolded: boolean): void {
    this.unfolded.update((all) => ({ ...all, [key]: isUnfolded }));
  }

  /**
   * Merges at three depths, block, row and answer, so a rating chosen after a response was typed
   * in the same row does not wipe out the response. Any earlier error is cleared, as it no longer
   * fits what is on the page.
   */
  protected type({ key }: Block, { place, changes }: RowChange): void {
    this.form.error.set('');
    this.#typed.update((typed) => {
      const block = typed[key] ?? {};
      return { ...typed, [key]: { ...block, [place]: { ...block[place], ...changes } } };
    });
  }

  /**
   * Saves one block. The steps depend on their order: check the rows, note what the page was based
   * on, read the stored state again, compare the two with what was typed, and only then send.
   */
  protected async submit({ key, level, part }: Block, table: AppraisalRowsComponent): Promise<void> {
    const typed = this.#typed()[key] ?? {};
    this.sent.set(key);
    // Unfolded before the check, since `isValid` may move the focus into one of the rows.
    this.fold(key, true);
    // The table is registered just for this submit. The form store is shared, so a table left in
    // it would have its say when another block is saved or confirmed.
    const forget = this.form.register('rows', { isValid: () => table.isValid() });
    await this.form.submit({
      send: async () => {
        // Has to be taken before `#readAgain`, which replaces the state that `#rowsIn` reads from.
        // Without this copy there would be nothing to compare the newly stored rows with.
        const read = this.#rowsIn(key);
        await this.#readAgain(part);
        const stored = this.#rowsIn(key);
        const textsIn = (rows: readonly AppraisalElementRating[]) =>
          new Map(rows.map((row, place) => [String(place), this.#textsOf(row)]));
        // Covers only the rows typed in, and in each only the answers that were changed, so
        // another rater's change to a different answer is not set against this one. Rows are
        // matched by their place in the block.
        const own = Object.fromEntries(Object.entries(typed).map(([place, row]) => [place, this.#textsOf(row)]));
        refuseOvertaken(own, textsIn(read), textsIn(stored), (place) => {
          return read[Number(place)]!.appraisal_element.element_name;
        });
        // The others may be another rater's.
        const rows = stored.flatMap((row, place) => (typed[place] ? { ...row, ...typed[place] } : []));
        // A part goes to the collection of parts, any other level to the rate action of the
        // appraisal. In both cases the list holds only rows that were typed in, built on the
        // freshly read ones.
        return part
          ? this.#service.updatePLAppraisals(part._id, { ...part, appraisal_elements: rows })
          : this.#service.rate(this.record()._id, level, rows);
      },
      toast: 'COMMON_TOAST_MESSAGES.TOAST_SUCCESS_EDIT',
      log: ['AppraisalBlocksComponent', `submit${ROLES[level][1]}Appraisal`],
      exit: async () => {
        // Drops the saved block's answers before `#hasUnsaved` is asked, as they would otherwise
        // count as unsaved and keep the reader on the page. Answers typed in other blocks are
        // kept.
        this.#typed.update((all) => Object.fromEntries(Object.entries(all).filter(([other]) => other !== key)));
        // The leader of two projects stays until both parts are saved.
        if (!this.#hasUnsaved()) await this.#navigation.returnOr(this.list());
      },
    });
    // Pairs with `register` above and runs once the submit has finished.
    forget();
  }

  protected confirm({ key, level, part }: Block): Promise<boolean> {
    this.sent.set(key);
    return this.form.submit({
      // The part and the appraisal are looked up when this runs, not when the button is pressed.
      // What goes out is therefore the state last read, together with its `updatedAt`.
      send: () =>
        part
          ? this.#service.confirmPLAppraisal(this.#partNow(part))
          : this.#service.confirmAppraisal(STEPS[level].done, this.#appraisal()),
      // Nobody confirms what another rater has entered since.
      renew: async () => {
        // Taken before the second read, as in `submit`. If the rows differ afterwards, the new
        // ones are already in the signals and so on the page when the message asks the reader to
        // look again.
        const seen = this.#rowsIn(key);
        await this.#readAgain(part);
        const isSeen = isUnchanged(seen, this.#rowsIn(key));
        if (!isSeen) this.form.error.set('FORMS.LOOK_AGAIN');
        return isSeen;
      },
      toast: 'COMMON_TOAST_MESSAGES.TOAST_SUCCESS_CONFIRM',
      log: ['AppraisalBlocksComponent', `confirm${ROLES[level][1]}Appraisal`],
      exit: () => this.#navigation.returnOr(this.list()),
    });
  }

  #hasUnsaved(): boolean {
    // Any entry counts, even if the text was typed back to what it was: `type` adds entries and
    // only a completed save removes them.
    return Object.keys(this.#typed()).length > 0;
  }
  /** Only of the answers that are there: what was typed may be one of the two. */
  #textsOf(answers: RowChange['changes']): Values {
    // Reduces answers to comparable texts, a rating to its translated name or else its plain one.
    // The test with `in` keeps an emptied answer apart from an untouched one: `{ rating_value:
    // undefined }` keeps its key, while `{ element_value: 'x' }` yields no rating at all.
    const { element_value, rating_value } = answers;
    const rating =
      rating_value && (this.#names.lookupLanguageTranslations(rating_value.lookup_id) || rating_value.lookup_name);
    return {
      ...('element_value' in answers && { element_value }),
      ...('rating_value' in answers && { rating_value: rating }),
    };
  }
  #rowsIn(key: string): readonly AppraisalElementRating[] {
    // Searches the stored blocks of all levels, not the displayed `blocks`, so typed answers are
    // never mixed in. A key that no longer exists gives an empty list.
    return LEVELS.flatMap((level) => this.#blocksAt(level)).find((block) => block.key === key)?.rows ?? [];
  }
  #partNow(part: WorkAppraisalPL): WorkAppraisalPL {
    // The part as last read, found by its id; the block's own copy serves if it is not among the
    // loaded ones.
    return this.parts.value()?.find(({ _id }) => _id === part._id) ?? part;
  }
  async #readAgain(part: WorkAppraisalPL | undefined): Promise<void> {
    // Replaces either the whole list of parts or the appraisal, whichever the block came from.
    // Typed answers are kept apart in `#typed` and survive this.
    if (part) this.parts.set(await this.#service.getPLAppraisals(this.record()));
    else this.#appraisal.set(await this.#service.get(this.record()));
  }

  #blocksAt(level: Level): Block[] {
    const appraisal = this.#appraisal();
    // Each part becomes a block of its own, with its own raters and date. Until the parts have a
    // value this level has no blocks.
    if (level === 'PROJECT_LEADER')
      return (this.parts.hasValue() ? this.parts.value() : []).map((part) => ({
        key: `part-${part._id}`,
        level,
        part,
        rows: part.appraisal_elements,
        raters: part.project_leaders,
        confirmedOn: part.completed_date,
        isOwn: !part.disablePLAppraisal,
      }));
    // The other levels share the rows of the one appraisal, picked by level, and give exactly one
    // block each, even with no rows or raters.
    const [rows, raters] = [appraisal.appraisal_elements.filter(isAt(level)), ratersAt(appraisal, level)];
    const confirmedOn = appraisal[STEPS[level].date];
    return [{ key: level, level, rows, raters, confirmedOn, isOwn: appraisal.may?.rate === level }];
  }

  /**
   * The first match wins. A block without raters is NOBODY even if it has a date, and a confirmed
   * one is not YOUR_TURN even if it is the reader's own. Of the rest, someone else's block is OPEN
   * if its level is the appraisal's open step and WAITING if not.
   */
  #stateOf({ level, raters, confirmedOn, isOwn }: Block) {
    if (!raters.length) return 'NOBODY';
    if (confirmedOn) return 'CONFIRMED';
    return isOwn ? 'YOUR_TURN' : openStep(this.#appraisal()) === level ? 'OPEN' : 'WAITING';
  }
}
