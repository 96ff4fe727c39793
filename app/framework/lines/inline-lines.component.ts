import {
  afterNextRender,
  Component,
  computed,
  effect,
  ElementRef,
  inject,
  Injector,
  input,
  model,
  runInInjectionContext,
  signal,
  untracked,
} from '@angular/core';
import { MatButtonModule } from '@angular/material/button';
import { TranslatePipe } from '@ngx-translate/core';
import type { Fault } from '../../../domain/records/rules.ts';
import { ButtonComponent } from '../controls/button.component.ts';
import type { Values } from '../forms/form-field.ts';
import { FormLayoutComponent } from '../forms/form-layout.component.ts';
import { FormStore } from '../forms/form-store.ts';
import type { Layout } from '../forms/layout.ts';
import { OUTER_VALUES } from '../references/reference-picker.ts';
import { duplicateIn, lineFields } from './line-entries.ts';
import type { LineTable } from './line-table.ts';

interface Row {
  readonly form: FormStore;
  readonly layout: Layout;
  readonly removable: boolean;
}

const sameJson = (a: unknown, b: unknown) => JSON.stringify(a) === JSON.stringify(b);

/** Lines that are filled in on the page: each is a small form of its own. */
@Component({
  selector: 'app-inline-lines',
  imports: [ButtonComponent, FormLayoutComponent, MatButtonModule, TranslatePipe],
  styleUrl: './line-table.component.scss',
  template: `
    <h2>{{ title() | translate }}{{ mandatory() ? '*' : '' }}</h2>
    @for (row of rows(); track row.form) {
      <div class="inline" role="group" [attr.aria-label]="(table().name ?? title() | translate) + ' ' + ($index + 1)">
        <app-form-layout [layout]="row.layout" [form]="row.form" />
        @if (row.removable) {
          <button
            matIconButton
            type="button"
            (click)="remove($index)"
            [attr.aria-label]="'COMMON_BUTTONS.BUTTON_DELETE' | translate"
          >
            <i class="fas fa-trash-can" aria-hidden="true"></i>
          </button>
        }
        @if (row.form.error(); as error) {
          <p class="fault" role="alert">{{ error | translate }}</p>
        }
      </div>
    }
    @if (rows().length < (table().most ?? Infinity)) {
      <app-button class="add" label="COMMON_BUTTONS.BUTTON_ADD" icon="plus" [primary]="false" (buttonOnClick)="add()" />
    }
    @if (message()) {
      <p class="fault" role="alert">{{ message() | translate }}</p>
    }
  `,
})
export class InlineLinesComponent {
  readonly table = input.required<LineTable<Values>>();
  readonly entries = model<readonly Values[]>([]);
  readonly title = input('');
  readonly message = input('');
  readonly mandatory = input(false);
  readonly #injector = inject(Injector);
  readonly #host = inject<ElementRef<HTMLElement>>(ElementRef).nativeElement;

  protected readonly Infinity = Infinity;
  protected readonly rows = signal<readonly Row[]>([]);
  readonly #filled = computed(() => this.rows().map(({ form }) => this.table().entry!(form.values())), {
    equal: sameJson,
  });
  /** What the rows and `entries` last agreed on: whichever differs from it has been changed. */
  #agreed?: readonly Values[];

  constructor() {
    effect(() => {
      const [entries, filled] = [this.entries(), this.#filled()];
      untracked(() => {
        if (entries !== this.#agreed) {
          this.#agreed = entries;
          this.rows.set(entries.map((entry) => this.#row(entry)));
        } else if (!sameJson(filled, entries)) this.entries.set((this.#agreed = filled));
      });
    });
    effect(() => {
      const outer = this.table().values!(undefined, 'ADD')[OUTER_VALUES];
      untracked(() => {
        for (const { form } of this.rows()) if (!sameJson(form.get(OUTER_VALUES), outer)) form.set(OUTER_VALUES, outer);
      });
    });
  }

  /** Stops at the first row that is wrong, which gets the focus. */
  isValid(): boolean {
    const [table, lines] = [this.table(), this.#filled()];
    return this.rows().every(
      ({ form }, place) =>
        form.check(table.order?.('EDIT'), [
          ...(table.rules ?? []),
          () => duplicateIn(table, lines.slice(0, place), lines[place]!, 'ADD', place),
        ]) && form.obeys(lines[place]!),
    );
  }
  refuse(place: number, fault: Fault): void {
    this.rows()[place]?.form.refuse(fault);
  }

  protected add(): void {
    if (!this.isValid()) return;
    this.rows.update((rows) => [...rows, this.#row()]);
    const last = () => [...this.#host.querySelectorAll(':scope > .inline')].at(-1);
    afterNextRender(() => last()?.querySelector<HTMLElement>('input, textarea')?.focus(), { injector: this.#injector });
  }
  protected remove(place: number): void {
    const line = this.#filled()[place]!;
    this.rows.update((rows) => rows.filter((_, i) => i !== place));
    this.entries.set((this.#agreed = this.#filled()));
    this.table().afterRemove?.(line);
  }

  #row(entry?: Values): Row {
    const table = this.table();
    const action = entry ? 'EDIT' : 'ADD';
    const place = () => ({ ...table.place?.(), record: entry, mode: entry ? ('edit' as const) : ('create' as const) });
    const form = runInInjectionContext(this.#injector, () => new FormStore(table.values!(entry, action), place));
    const others = () => this.#filled().filter((_, i) => this.rows()[i]!.form !== form);
    return {
      form,
      layout: lineFields(table, entry && table.canEdit?.(entry) === false ? 'VIEW' : action, others),
      removable: !entry || table.canRemove?.(entry) !== false,
    };
  }
}
