import { Component, computed, effect, inject, input, output, untracked } from '@angular/core';
import { MatButtonModule } from '@angular/material/button';
import { TranslatePipe } from '@ngx-translate/core';
import type { StoredRecord } from '../../../domain/records/references.ts';
import type { Values } from '../forms/form-field.ts';
import { FormLayoutComponent } from '../forms/form-layout.component.ts';
import { FormStore } from '../forms/form-store.ts';
import { FormFields } from '../kinds/form-fields.ts';
import type { PageContext } from '../kinds/kind.ts';
import type { ListFilters } from './list-filters.ts';

const DEBOUNCE_MS = 250;

/** The controls of a list's own filters. Load it with `@defer`: most lists need no form controls. */
@Component({
  selector: 'app-list-filters',
  imports: [FormLayoutComponent, MatButtonModule, TranslatePipe],
  template: `
    <form role="search" novalidate [attr.aria-label]="'PAGE_HEADER.FILTERS' | translate" (submit)="submit($event)">
      <app-form-layout [layout]="layout()" [form]="form" />
      @if (filters().submit; as label) {
        <div>
          @if (filters().cancel; as cancel) {
            <button matButton type="button" (click)="clear()">{{ cancel | translate }}</button>
          }
          <button matButton="filled" type="submit">{{ label | translate }}</button>
        </div>
      }
    </form>
  `,
  host: { '[class.single]': 'layout().length === 1' },
  styles: `
    :host {
      flex: 1 0 100%;
      min-width: 0;
    }
    /* The tiles stand beside it. */
    :host(.single) {
      flex: 0 1 260px;
    }
    form {
      display: grid;
      gap: 12px;
    }
    div {
      display: flex;
      gap: 8px;
      justify-self: end;
    }
  `,
})
export class ListFiltersComponent {
  readonly filters = input.required<ListFilters<StoredRecord>>();
  readonly context = input.required<PageContext<StoredRecord>>();
  /** What was applied last; the controls start with it. */
  readonly values = input.required<Values>();
  readonly applied = output<Values>();

  readonly #fields = inject(FormFields);
  protected readonly form = new FormStore({}, () => this.context());
  protected readonly layout = computed(() =>
    Object.entries(this.filters().fields).map(([name, field]) =>
      // What a record must have, a filter may leave open. Nothing is stored yet that would be fixed.
      this.#fields.of(this.context().kind.core, name, { required: false, ...field! }, 'create'),
    ),
  );

  constructor() {
    effect(() => {
      this.filters();
      untracked(() => this.form.load(this.values()));
    });
    // Nobody types the proposed values with which it starts.
    let delay = 0;
    effect((onCleanup) => {
      const values = this.form.values();
      if (this.filters().submit || JSON.stringify(values) === JSON.stringify(untracked(this.values))) return;
      const waiting = setTimeout(() => this.applied.emit(values), delay);
      delay = DEBOUNCE_MS;
      onCleanup(() => clearTimeout(waiting));
    });
  }

  protected clear(): void {
    this.form.load({});
    this.applied.emit({});
  }

  protected submit(event: Event): void {
    event.preventDefault();
    if (this.form.check()) this.applied.emit(this.form.values());
  }
}
