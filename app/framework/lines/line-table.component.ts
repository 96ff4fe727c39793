import { NgTemplateOutlet } from '@angular/common';
import {
  booleanAttribute,
  Component,
  computed,
  ElementRef,
  inject,
  Injector,
  input,
  linkedSignal,
  model,
  output,
  runInInjectionContext,
  signal,
} from '@angular/core';
import { MatButtonModule } from '@angular/material/button';
import { MatPaginator, MatPaginatorIntl } from '@angular/material/paginator';
import { MatSlideToggle } from '@angular/material/slide-toggle';
import { Router, RouterLink } from '@angular/router';
import { TranslatePipe, TranslateService } from '@ngx-translate/core';
import { valueAt } from '../../../domain/records/paths.ts';
import type { Fault } from '../../../domain/records/rules.ts';
import { ActionSheet, type SheetEntry } from '../../core/dialogs/action-sheet.ts';
import { Dialogs } from '../../core/dialogs/dialogs.ts';
import { ENTERED } from '../../core/dialogs/entered.ts';
import { Screen } from '../../core/screen.ts';
import { session } from '../../core/session/session.ts';
import { flagText } from '../../core/texts/flag-text.ts';
import { ButtonComponent } from '../controls/button.component.ts';
import { asText } from '../controls/field-control.ts';
import { InputComponent } from '../controls/input.component.ts';
import { plain } from '../controls/option.ts';
import type { BlockContext, EmbeddedBlock } from '../forms/embedded-block.ts';
import type { FormRule } from '../forms/form-context.ts';
import { type FormDialog, FormDialogs } from '../forms/form-dialogs.ts';
import type { FormField, Values } from '../forms/form-field.ts';
import { FormStore } from '../forms/form-store.ts';
import { PaginatorTexts } from '../table/paginator-texts.ts';
import { FieldTexts } from '../views/field-texts.ts';
import { arranged, changed, duplicateIn, lineFields } from './line-entries.ts';
import { LinePictureComponent } from './line-picture.component.ts';
import type { LineAction, LineTable } from './line-table.ts';
import { othersLines } from './others-lines.ts';

const ROWS = 10;
const PHONE_ROWS = 20;
const LABELS: Readonly<Record<LineAction, string>> = {
  ADD: 'COMMON_BUTTONS.BUTTON_ADD',
  EDIT: 'COMMON_BUTTONS.BUTTON_UPDATE',
  DELETE: 'COMMON_BUTTONS.BUTTON_DELETE',
  VIEW: '',
};

/** A line's name as the dialog's title holds it: small after a verb, unless it is an abbreviation. */
function inTitle(action: LineAction, name: string): string {
  if (action === 'VIEW') return name.charAt(0).toUpperCase() + name.slice(1);
  return /^\p{Lu}\p{Ll}/u.test(name) ? name.charAt(0).toLowerCase() + name.slice(1) : name;
}

/** A list inside a record: a table, on phones a list, whose entries are edited in dialogs until the record is saved. */
@Component({
  selector: 'app-line-table',
  // A title that the template gives as plain text would also be the browser's tooltip, as a bare key.
  host: { '[attr.title]': 'null' },
  imports: [
    ButtonComponent,
    InputComponent,
    LinePictureComponent,
    MatButtonModule,
    MatPaginator,
    MatSlideToggle,
    NgTemplateOutlet,
    RouterLink,
    TranslatePipe,
  ],
  providers: [{ provide: MatPaginatorIntl, useClass: PaginatorTexts }],
  templateUrl: './line-table.component.html',
  styleUrl: './line-table.component.scss',
})
export class LineTableComponent<T extends object> implements EmbeddedBlock<readonly T[]> {
  readonly #host = inject<ElementRef<HTMLElement>>(ElementRef).nativeElement;
  readonly #dialogs = inject(Dialogs);
  readonly #forms = inject(FormDialogs);
  readonly #sheet = inject(ActionSheet);
  readonly #router = inject(Router);
  readonly #texts = inject(TranslateService);
  readonly #values = inject(FieldTexts);
  readonly #injector = inject(Injector);

  readonly table = input.required<LineTable<T>>();
  readonly entries = model<readonly T[]>([]);
  readonly title = input('');
  /** It needs an entry, so its title is marked like that of a field. */
  readonly mandatory = input(false, { transform: booleanAttribute });
  /** Entries can be looked at, but not changed. */
  readonly viewonly = model(false);
  /** What stands in the place of entries while there are none. */
  readonly emptyText = input('LINES.EMPTY');
  /** Entries don't open when they are pressed. */
  readonly locked = input(false, { transform: booleanAttribute });
  /** The name of a check box on each line of the phone list; none when empty. */
  readonly tick = input('');
  /** Shown under the table. */
  readonly message = model('');
  readonly removedIds = model<readonly (number | string)[]>([]);
  readonly ticked = output<T>();
  readonly tapped = output<T>();
  /** More lines were asked for on a phone: the number of the page that came. */
  readonly continued = output<number>();

  protected readonly mark = computed(() => (this.mandatory() && !this.viewonly() ? '*' : ''));
  protected readonly phone = inject(Screen).phoneWindow;
  protected readonly size = session.rowsPerPage ?? ROWS;
  protected readonly opens = computed(
    () =>
      !this.locked() && this.#may(this.viewonly() ? 'VIEW' : 'EDIT') && (!this.viewonly() || !!this.table().ids?.VIEW),
  );
  readonly #entries = computed(() => arranged(this.table(), this.entries()));
  readonly #rows = computed(() =>
    this.#entries().map((entry, place) => ({
      entry,
      place,
      values: { ...entry, ...this.table().row?.(entry) } as T & Values,
      opens: this.opens() && (this.viewonly() || this.table().canEdit?.(entry) !== false),
      isReadOnly: this.viewonly() || !!this.table().isReadOnly?.(entry),
      link: this.table().link?.to(entry),
      picture: this.table().picture?.(entry),
      removable: !this.viewonly() && this.#may('DELETE') && this.table().canRemove?.(entry) !== false,
    })),
  );
  protected readonly unfolded = signal(false);
  protected readonly search = signal('');
  protected readonly searchable = computed(() => !!this.table().searchable && this.entries().length > ROWS);
  protected readonly rows = computed(() => {
    const wanted = this.searchable() ? plain(this.search().trim()) : '';
    const holds = (row: Values) =>
      this.table().columns.some(({ field }) => plain(this.text(row, field)).includes(wanted));
    return wanted ? this.#rows().filter(({ values }) => holds(values)) : this.#rows();
  });
  protected readonly totals = computed(() => this.table().totals?.(this.entries()) as (T & Values) | undefined);
  protected readonly hasRoom = computed(
    () => this.#may('ADD') && this.entries().length < (this.table().most ?? Infinity),
  );
  /** The last page that is there, when entries have gone. */
  protected readonly page = linkedSignal<number, number>({
    source: () => Math.max(0, Math.ceil(this.rows().length / this.size) - 1),
    computation: (last, previous) => Math.min(last, previous?.value ?? 0),
  });
  protected readonly shown = computed(() => this.rows().slice(this.page() * this.size, (this.page() + 1) * this.size));
  protected readonly phonePages = signal(1);
  protected readonly phoneRows = computed(() => this.rows().slice(0, this.phonePages() * PHONE_ROWS));

  load(entries: readonly T[] | undefined, { mode }: BlockContext): void {
    this.entries.set(entries ?? []);
    this.removedIds.set([]);
    this.viewonly.set(mode === 'view');
    this.message.set('');
  }
  check(): boolean {
    return true;
  }
  value(): readonly T[] {
    return this.#entries();
  }
  clear(): void {
    this.entries.set([]);
    this.message.set('');
  }
  othersTexts(stored: readonly T[] | undefined, at: readonly string[]): string | undefined {
    const { fields, place, same } = this.table();
    const words = othersLines(this.#texts, at, {
      own: this.entries() as readonly Values[],
      shown: this.#entries() as readonly Values[],
      stored: (stored ?? []) as readonly Values[],
      fields: typeof fields === 'function' ? fields('VIEW') : fields,
      textOf: (field, line) => {
        const form = runInInjectionContext(
          this.#injector,
          () => new FormStore(line, () => ({ ...place?.(), record: line, mode: 'view' })),
        );
        const { text, isKey } = this.#values.of(field, form);
        return isKey ? (this.#texts.instant(text) as string) : text;
      },
      same: same as ((a: Values, b: Values) => boolean) | undefined,
    });
    return words || undefined;
  }

  /** Opens the dialog of an entry, or of a new one, and takes over what was confirmed. */
  async open(action: LineAction, place = -1, fault?: Fault): Promise<void> {
    this.message.set('');
    const table = this.table();
    if (table.bodyClass) document.body.classList.add(table.bodyClass);
    const values =
      action === 'DELETE' && table.removeQuestion
        ? (await this.#dialogs.confirm(table.removeQuestion)) && (this.#entries()[place] as Values)
        : await this.#forms.ask({ ...this.#dialog(action, place), fault });
    if (table.bodyClass) document.body.classList.remove(table.bodyClass);
    if (!values) return;
    if (action !== 'VIEW') this.#reportInput();
    const lines = { entries: this.#entries(), removedIds: this.removedIds() };
    const entry = this.#entry(values);
    const next = changed(table, lines, action, place, entry);
    this.entries.set(next.entries);
    this.unfolded.set(true);
    this.removedIds.set(next.removedIds);
    if (table.sortBy && next.entries.includes(entry))
      this.page.set(Math.floor(next.entries.indexOf(entry) / this.size));
    else if (action === 'ADD' && !table.primary)
      this.page.set(Math.max(0, Math.ceil(this.rows().length / this.size) - 1));
    table.afterChange?.(next.entries);
    if (action === 'DELETE') table.afterRemove?.(lines.entries[place]!);
    else if (action !== 'VIEW') table.afterTake?.(this.#entry(values), lines.entries[place]);
  }

  /** Opens the entry that was refused; one that can't be changed is told about below the table. */
  refuse(refused: T, fault: Fault): void {
    const id = valueAt(refused, '_id');
    const isIt = (entry: T) => entry === refused || (id !== undefined && valueAt(entry, '_id') === id);
    const place = this.#entries().findIndex(isIt);
    if (this.#rows()[place]?.opens && !this.#rows()[place]!.isReadOnly) void this.open('EDIT', place, fault);
    else this.message.set(`${place + 1}. ${this.#texts.instant(fault.text, fault.values)}`);
  }

  protected async act(place: number): Promise<void> {
    const entries = await this.table().action!.run(this.#entries(), place);
    if (!entries) return;
    this.#reportInput();
    this.entries.set(entries);
  }
  /** What was entered in a dialog is not inside the form. */
  #reportInput(): void {
    this.#host.dispatchEvent(new Event(ENTERED, { bubbles: true }));
  }

  protected press(entry: T, place: number): void {
    this.tapped.emit(entry);
    const row = this.#rows()[place];
    if (row?.opens) void this.open(row.isReadOnly ? 'VIEW' : 'EDIT', place);
  }
  protected offer(entry: T, place: number): void {
    const { opens, removable, link, values } = this.#rows()[place]!;
    const opening = (action: LineAction, icon: string): SheetEntry => ({
      text: `COMMON_BUTTONS.BUTTON_${action}`,
      icon,
      handler: () => this.open(action, place),
    });
    const entries: SheetEntry[] = [];
    if (opens) entries.push(this.viewonly() ? opening('VIEW', 'eye') : opening('EDIT', 'pen'));
    if (removable) entries.push(opening('DELETE', 'trash-can'));
    if (!this.viewonly() && this.table().ids?.VIEW && this.#may('VIEW')) entries.push(opening('VIEW', 'eye'));
    if (link) {
      const { label } = this.table().link!;
      entries.push({
        text: typeof label === 'function' ? label(entry) : label,
        icon: 'arrow-right',
        handler: () => this.#router.navigateByUrl(link),
      });
    }
    this.tapped.emit(entry);
    if (entries.length) void this.#sheet.present(entries, this.phoneTexts(values)[0]);
  }
  protected isOn(entry: T): boolean {
    return valueAt(entry, this.table().switches!.flag) === true;
  }
  protected flip(entry: T, place: number): void {
    this.#reportInput();
    const flipped = { ...entry, [this.table().switches!.flag]: !this.isOn(entry) };
    this.entries.set(this.#entries().with(place, flipped));
    this.table().afterChange?.(this.entries());
  }
  protected showMore(): void {
    this.phonePages.update((pages) => pages + 1);
    this.continued.emit(this.phonePages());
  }
  protected text(row: Values, field: string): string {
    const value = valueAt(row, field);
    return typeof value === 'boolean' ? flagText(value ? 'Yes' : 'No', this.#texts) : asText(value);
  }
  /** Dates, amounts and numbers would break at their hyphens. */
  protected readonly isFigure = (text: string) => text.length < 18 && /\d/.test(text);
  protected phoneTexts(row: T & Values): readonly string[] {
    const { phone } = this.table();
    if (typeof phone === 'function') return phone(row);
    return phone
      .filter(([, field]) => this.text(row, field))
      .map(([label, field]) => `${this.#texts.instant(label)}: ${this.text(row, field)}`);
  }

  #may(action: LineAction): boolean {
    return this.table().may?.(action) ?? true;
  }

  #entry(values: Values): T {
    return this.table().entry?.(values) ?? (values as T);
  }

  #dialog(action: LineAction, place: number): FormDialog {
    const table = this.table();
    const { name, order, rules = [], primary, values, ids } = table;
    const entries = this.#entries();
    const entry = entries[place];
    const writes = action === 'ADD' || action === 'EDIT';
    const replaces = writes && primary && !(entry && primary.is(entry)) && entries.some(primary.is);
    const askToReplace: FormField['changed'] = async ({ values }) =>
      values[primary!.field] && !(await this.#dialogs.confirm(primary!.question)) ? { [primary!.field]: false } : {};
    const keepAtOnce: FormField['changed'] = ({ values }) => {
      const name = table.editedInPlace!;
      this.entries.set(this.#entries().with(place, { ...entry!, [name]: values[name] }));
      return undefined;
    };
    const hookOf = ({ name, changed }: FormField) => {
      if (replaces && name === primary.field) return askToReplace;
      return action === 'EDIT' && name === table.editedInPlace ? keepAtOnce : changed;
    };
    const isDuplicate: FormRule = ({ values }) => duplicateIn(table, entries, this.#entry(values), action, place);
    return {
      title: name
        ? this.#texts.instant(`LINES.${action}`, { name: inTitle(action, this.#texts.instant(name) as string) })
        : LABELS[action] || 'COMMON_BUTTONS.BUTTON_VIEW',
      submitLabel: LABELS[action],
      cancelLabel: action === 'VIEW' ? 'COMMON_BUTTONS.BUTTON_CLOSE' : undefined,
      layout: lineFields(table, action, () => entries.filter((_, i) => i !== place)).map((field) => ({
        ...field,
        changed: hookOf(field),
      })),
      values: values?.(entry, action) ?? ({ ...entry } as Values),
      place: { ...table.place?.(), record: entry as Values | undefined, mode: entry ? 'edit' : 'create' },
      submit: writes
        ? { order: order?.(action), rules: [...rules, isDuplicate], record: ({ values }) => this.#entry(values) }
        : {},
      ids: ids?.[action],
    };
  }
}
