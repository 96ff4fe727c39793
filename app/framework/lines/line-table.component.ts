import { NgTemplateOutlet } from '@angular/common';
import {
  booleanAttribute,
  Component,
  computed,
  inject,
  input,
  linkedSignal,
  model,
  output,
  signal,
} from '@angular/core';
import { MatButtonModule } from '@angular/material/button';
import { MatPaginator, MatPaginatorIntl } from '@angular/material/paginator';
import { MatSlideToggle } from '@angular/material/slide-toggle';
import { Router, RouterLink } from '@angular/router';
import { TranslatePipe } from '@ngx-translate/core';
import { sumOf } from '../../../domain/records/amounts.ts';
import { formatOf } from '../../../domain/records/field-specs.ts';
import { primaryIn } from '../../../domain/records/line-rules.ts';
import { valueAt } from '../../../domain/records/paths.ts';
import type { Fault } from '../../../domain/records/rules.ts';
import { ActionSheet, type SheetEntry } from '../../core/dialogs/action-sheet.ts';
import { Dialogs } from '../../core/dialogs/dialogs.ts';
import { ENTERED } from '../../core/dialogs/entered.ts';
import { SpokenNotices } from '../../core/notices/spoken-notices.ts';
import { Screen } from '../../core/screen.ts';
import { session } from '../../core/session/session.ts';
import { ButtonComponent } from '../controls/button.component.ts';
import { isBlank } from '../controls/field-control.ts';
import { InputComponent } from '../controls/input.component.ts';
import { plain } from '../controls/option.ts';
import type { FormRule } from '../forms/form-context.ts';
import { type FormDialog, FormDialogs } from '../forms/form-dialogs.ts';
import type { FormField, Values } from '../forms/form-field.ts';
import type { Check } from '../forms/form-store.ts';
import { PaginatorTexts } from '../table/paginator-texts.ts';
import { FieldTexts } from '../views/field-texts.ts';
import { DeclaredLines } from './declared-lines.ts';
import { changed, duplicateIn, lineOf } from './line-entries.ts';
import { LinePictureComponent } from './line-picture.component.ts';
import type { LineAction } from './lines-declaration.ts';

const ROWS = 10;
const PHONE_ROWS = 20;
/** What screen readers are told: on the screen the table says it. */
const DONE = { ADD: 'LINES.ADDED', EDIT: 'LINES.CHANGED', DELETE: 'LINES.DELETED' };
const LABELS: Readonly<Record<LineAction, string>> = {
  ADD: 'COMMON_BUTTONS.BUTTON_ADD',
  EDIT: 'COMMON_BUTTONS.BUTTON_UPDATE',
  DELETE: 'COMMON_BUTTONS.BUTTON_DELETE',
  VIEW: '',
};

/** What a row shows, by field. */
type Texts = Readonly<Record<string, string>>;

const formatIn = ({ spec, view }: FormField) => view?.format ?? formatOf(spec);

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
export class LineTableComponent<L extends object> extends DeclaredLines<L> {
  readonly #dialogs = inject(Dialogs);
  readonly #forms = inject(FormDialogs);
  readonly #sheet = inject(ActionSheet);
  readonly #router = inject(Router);
  readonly #values = inject(FieldTexts);
  readonly #spoken = inject(SpokenNotices);

  /** The declaration's own heading, when not given. */
  readonly title = input<string>();
  /** It needs a line, so its title is marked like that of a field. */
  readonly mandatory = input(false, { transform: booleanAttribute });
  /** Lines can be looked at, but not changed. */
  readonly viewonly = input(false);
  /** What stands in the place of lines while there are none. */
  readonly emptyText = input('LINES.EMPTY');
  /** Lines don't open when they are pressed. */
  readonly locked = input(false, { transform: booleanAttribute });
  /** The name of a check box on each line of the phone list; none when empty. */
  readonly tick = input('');
  /** Shown under the table. */
  readonly message = model('');
  readonly ticked = output<L>();
  readonly tapped = output<L>();
  /** More lines were asked for on a phone: the number of the page that came. */
  readonly continued = output<number>();

  protected readonly heading = computed(() => this.title() ?? this.table().label);
  protected readonly mark = computed(() => (this.mandatory() && !this.viewonly() ? '*' : ''));
  protected readonly phone = inject(Screen).phoneWindow;
  protected readonly size = session.rowsPerPage ?? ROWS;
  protected readonly opens = computed(
    () =>
      !this.locked() && this.#may(this.viewonly() ? 'VIEW' : 'EDIT') && (!this.viewonly() || !!this.table().ids?.VIEW),
  );
  readonly #columnNames = computed(() => this.form().follow(this.table().columns), {
    equal: (a, b) => String(a) === String(b),
  });
  protected readonly columns = computed(() =>
    this.layout('view', this.#columnNames()).map((field) => ({
      ...field,
      class: this.#isNumber(field) ? 'text-end' : '',
    })),
  );
  readonly #phoneFields = computed(() => {
    const { phone } = this.table();
    return typeof phone === 'object' ? this.layout('view', phone) : this.columns();
  });
  readonly #rows = computed(() => {
    const fields = [...this.columns(), ...this.#phoneFields()];
    const { link, picture } = this.table();
    return this.lines().map((entry, place) => ({
      entry,
      place,
      texts: Object.fromEntries(fields.map((field) => [field.name, this.textOf(field, entry)])) as Texts,
      opens: this.opens() && (this.viewonly() || this.canEdit(entry)),
      isReadOnly: this.viewonly() || this.isReadOnly(entry),
      link: link && this.form().follow(() => link.to(entry)),
      picture: picture?.(entry),
      removable: !this.viewonly() && this.#may('DELETE') && this.canRemove(entry),
    }));
  });
  protected readonly unfolded = signal(false);
  protected readonly search = signal('');
  protected readonly searchable = computed(() => !!this.table().searchable && this.entries().length > ROWS);
  protected readonly rows = computed(() => {
    const wanted = this.searchable() ? plain(this.search().trim()) : '';
    const holds = (texts: Texts) => this.columns().some(({ name }) => plain(texts[name]!).includes(wanted));
    return wanted ? this.#rows().filter(({ texts }) => holds(texts)) : this.#rows();
  });
  protected readonly totals = computed((): Texts | undefined => {
    const summed = this.layout('view', this.table().totals ?? []);
    const valuesOf = ({ name }: FormField) => this.entries().map((entry) => valueAt(entry, name) as number);
    // Amounts that nobody has entered don't add up to nothing.
    if (summed.flatMap(valuesOf).every(isBlank)) return undefined;
    return Object.fromEntries(
      summed.map((field) => [field.name, this.#values.ofValue(sumOf(valuesOf(field)), formatIn(field)).text]),
    );
  });
  protected readonly hasRoom = computed(() => this.#may('ADD') && this.entries().length < this.most());
  /** The last page that is there, when lines have gone. */
  protected readonly page = linkedSignal<number, number>({
    source: () => Math.max(0, Math.ceil(this.rows().length / this.size) - 1),
    computation: (last, previous) => Math.min(last, previous?.value ?? 0),
  });
  protected readonly shown = computed(() => this.rows().slice(this.page() * this.size, (this.page() + 1) * this.size));
  protected readonly phonePages = signal(1);
  protected readonly phoneRows = computed(() => this.rows().slice(0, this.phonePages() * PHONE_ROWS));

  /** Opens the dialog of a line, or of a new one, and takes over what was confirmed. */
  async open(action: LineAction, place = -1, fault?: Fault): Promise<void> {
    this.message.set('');
    const table = this.table();
    if (table.bodyClass) document.body.classList.add(table.bodyClass);
    const values =
      action === 'DELETE' && table.removeQuestion
        ? (await this.#dialogs.confirm(table.removeQuestion)) && (this.lines()[place] as Values)
        : await this.#forms.ask({ ...this.#dialog(action, place), fault });
    if (table.bodyClass) document.body.classList.remove(table.bodyClass);
    if (!values || action === 'VIEW') return;
    this.#reportInput();
    const entries = this.lines();
    const [before, line] = [entries[place], lineOf<L>(this.core(), values)];
    const taken = action === 'DELETE' ? line : (table.becomes?.(line, before) ?? line);
    const next = this.form().follow(() => changed(table, entries, action, place, taken));
    this.entries.set(next);
    this.unfolded.set(true);
    const shown = this.columns().map((field) => this.textOf(field, action === 'DELETE' ? before! : taken));
    this.#spoken.say(DONE[action], { line: shown.filter(Boolean).join(', ') });
    if (table.sortBy && next.includes(taken)) this.page.set(Math.floor(next.indexOf(taken) / this.size));
    else if (action === 'ADD' && !this.core().primary)
      this.page.set(Math.max(0, Math.ceil(this.rows().length / this.size) - 1));
    if (action === 'DELETE') void this.afterRemove(before!);
    else this.form().follow((context) => table.taken?.(taken, context, before));
  }

  /** Opens the line that was refused; one that can't be changed is told about below the table. */
  refuse(refused: L, fault: Fault): void {
    const id = valueAt(refused, '_id');
    const isIt = (entry: L) => entry === refused || (id !== undefined && valueAt(entry, '_id') === id);
    const place = this.lines().findIndex(isIt);
    if (this.#rows()[place]?.opens && !this.#rows()[place]!.isReadOnly) void this.open('EDIT', place, fault);
    else this.message.set(`${place + 1}. ${this.texts.instant(fault.text, fault.values)}`);
  }

  protected async act(place: number): Promise<void> {
    const entries = await this.form().follow(() => this.table().action!.run(this.lines(), place));
    if (!entries) return;
    this.#reportInput();
    this.entries.set(entries);
  }
  /** What was entered in a dialog is not inside the form. */
  #reportInput(): void {
    this.host.dispatchEvent(new Event(ENTERED, { bubbles: true }));
  }

  protected press(entry: L, place: number): void {
    this.tapped.emit(entry);
    const row = this.#rows()[place];
    if (row?.opens) void this.open(row.isReadOnly ? 'VIEW' : 'EDIT', place);
  }
  protected offer(entry: L, place: number): void {
    const { opens, removable, link, texts } = this.#rows()[place]!;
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
    if (entries.length) void this.#sheet.present(entries, this.phoneTexts(texts)[0]);
  }
  protected isOn(entry: L): boolean {
    return valueAt(entry, this.table().switches!) === true;
  }
  protected flip(entry: L, place: number): void {
    this.#reportInput();
    this.entries.set(this.lines().with(place, { ...entry, [this.table().switches!]: !this.isOn(entry) }));
  }
  protected showMore(): void {
    this.phonePages.update((pages) => pages + 1);
    this.continued.emit(this.phonePages());
  }
  /** Dates, amounts and numbers would break at their hyphens. */
  protected readonly isFigure = (text = '') => text.length < 18 && /\d/.test(text);
  protected phoneTexts(texts: Texts): readonly string[] {
    const { phone } = this.table();
    if (typeof phone === 'function') return this.form().follow(() => phone((name) => texts[name] ?? ''));
    return this.#phoneFields()
      .filter(({ name }) => texts[name])
      .map(({ name, label }) => `${this.texts.instant(label)}: ${texts[name]}`);
  }

  #may(action: LineAction): boolean {
    return this.form().follow(() => this.table().may?.(action)) ?? true;
  }
  /** A number that is chosen by name is no figure. */
  #isNumber(field: FormField): boolean {
    const declared = (this.table().fields as Readonly<Record<string, object>>)[field.name]!;
    return (field.spec?.kind === 'number' || field.view?.format === 'number') && !('options' in declared);
  }

  #dialog(action: LineAction, place: number): FormDialog {
    const { name, order, rules = [], primary, ids, editedInPlace } = this.table();
    const [core, entries] = [this.core(), this.lines()];
    const { flag, isPrimary } = primaryIn(core);
    const entry = entries[place];
    const writes = action === 'ADD' || action === 'EDIT';
    const replaces = writes && primary && !(entry && isPrimary(entry)) && entries.some(isPrimary);
    const askToReplace: FormField['changed'] = async ({ values }) =>
      values[flag!] && !(await this.#dialogs.confirm(primary!)) ? { [flag!]: false } : {};
    const keepAtOnce: FormField['changed'] = ({ values }) => {
      this.entries.set(this.lines().with(place, { ...entry!, [editedInPlace!]: values[editedInPlace!] }));
      return undefined;
    };
    const hookOf = ({ name, changed }: FormField) => {
      if (replaces && name === flag) return askToReplace;
      return action === 'EDIT' && name === editedInPlace ? keepAtOnce : changed;
    };
    const isDuplicate: FormRule = ({ values }) =>
      duplicateIn(this.table(), entries, lineOf<L>(core, values), action, place);
    const form = this.formOf(action, () => entries.filter((_, i) => i !== place), entry);
    return {
      title: name
        ? this.texts.instant(`LINES.${action}`, { name: inTitle(action, this.texts.instant(name) as string) })
        : LABELS[action] || 'COMMON_BUTTONS.BUTTON_VIEW',
      submitLabel: LABELS[action],
      cancelLabel: action === 'VIEW' ? 'COMMON_BUTTONS.BUTTON_CLOSE' : undefined,
      ...form,
      layout: form.layout.map((field) => ({ ...field, changed: hookOf(field) })),
      submit: writes
        ? {
            order: order as readonly Check[] | undefined,
            rules: [...(rules as readonly FormRule[]), isDuplicate],
            record: ({ values }) => lineOf(core, values),
          }
        : {},
      ids: ids?.[action],
    };
  }
}
