import {
  afterNextRender,
  Component,
  computed,
  effect,
  inject,
  Injector,
  input,
  runInInjectionContext,
  signal,
  untracked,
} from '@angular/core';
import { MatButtonModule } from '@angular/material/button';
import { TranslatePipe } from '@ngx-translate/core';
import type { Fault } from '../../../domain/records/rules.ts';
import { ButtonComponent } from '../controls/button.component.ts';
import type { FormRule } from '../forms/form-context.ts';
import type { Values } from '../forms/form-field.ts';
import { FormLayoutComponent } from '../forms/form-layout.component.ts';
import { type Check, FormStore } from '../forms/form-store.ts';
import type { Layout } from '../forms/layout.ts';
import { OUTER_VALUES } from '../references/reference-picker.ts';
import { DeclaredLines } from './declared-lines.ts';
import { duplicateIn, lineOf } from './line-entries.ts';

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
    @if (rows().length < most()) {
      <app-button class="add" label="COMMON_BUTTONS.BUTTON_ADD" icon="plus" [primary]="false" (buttonOnClick)="add()" />
    }
    @if (message()) {
      <p class="fault" role="alert">{{ message() | translate }}</p>
    }
  `,
})
export class InlineLinesComponent extends DeclaredLines<Values> {
  readonly title = input('');
  readonly message = input('');
  readonly mandatory = input(false);
  readonly #injector = inject(Injector);

  protected readonly rows = signal<readonly Row[]>([]);
  readonly #filled = computed(() => this.rows().map(({ form }) => lineOf<Values>(this.core(), form.values())), {
    equal: sameJson,
  });
  /** What the rows and `entries` last agreed on: whichever differs from it has been changed. */
  #agreed?: readonly Values[];

  constructor() {
    super();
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
      const outer = this.outerValues();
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
        form.check(table.order as readonly Check[] | undefined, [
          ...((table.rules ?? []) as readonly FormRule[]),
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
    const last = () => [...this.host.querySelectorAll(':scope > .inline')].at(-1);
    afterNextRender(() => last()?.querySelector<HTMLElement>('input, textarea')?.focus(), { injector: this.#injector });
  }
  protected remove(place: number): void {
    const line = this.#filled()[place]!;
    this.rows.update((rows) => rows.filter((_, i) => i !== place));
    this.entries.set((this.#agreed = this.#filled()));
    void this.afterRemove(line);
  }

  #row(entry?: Values): Row {
    const others = () => this.#filled().filter((_, i) => this.rows()[i]!.form !== form);
    const action = !entry ? 'ADD' : this.canEdit(entry) ? 'EDIT' : 'VIEW';
    const { layout, values, place } = this.formOf(action, others, entry);
    const form: FormStore = runInInjectionContext(this.#injector, () => new FormStore(values, place));
    return { form, layout, removable: !entry || this.canRemove(entry) };
  }
}
