import { type ComponentRef, Component, computed, effect, inject, input, signal, type Type, untracked, viewChild, ViewContainerRef } from '@angular/core';
import { TranslatePipe } from '@ngx-translate/core';
import { LoggerService } from '../../core/logger.ts';
import type { BlockContext, EmbeddedBlock } from './embedded-block.ts';
import type { FormStore } from './form-store.ts';

/** A block that keeps the values of some of a record's fields; its code comes with the first page that shows it. */
export interface EmbeddedPart {
  readonly load: () => Promise<Type<EmbeddedBlock<unknown>>>;
  readonly title?: string;
  /** Further inputs of the block. */
  readonly inputs?: Readonly<Record<string, unknown>>;
}

/** Places a block in a form or a view, hands it what is stored, and lets the form ask it like any control. */
@Component({
  selector: 'app-embedded-part',
  imports: [TranslatePipe],
  template: `
    @if (part().title; as title) {
      <h2>{{ title | translate }}</h2>
    }
    <ng-container #place />
  `,
  styles: `
    :host { display: grid; gap: var(--gap); min-width: 0; }
    :host([hidden]) { display: none; }
    h2 { font-size: 1rem; font-weight: 600; }
  `,
  host: { '[hidden]': 'isEmpty()' },
})
export class EmbeddedPartComponent {
  readonly name = input.required<string>();
  readonly part = input.required<EmbeddedPart>();
  readonly stored = input<unknown>();
  readonly context = input.required<BlockContext>();
  /** Absent on view pages. */
  readonly form = input<FormStore>();

  readonly #logger = inject(LoggerService);
  protected readonly place = viewChild.required('place', { read: ViewContainerRef });
  readonly #placed = signal<ComponentRef<EmbeddedBlock<unknown>> | undefined>(undefined);
  protected readonly isEmpty = computed(() => this.#placed()?.instance.isEmpty?.() ?? false);

  constructor() {
    effect((onCleanup) => {
      const [part, stored, context, form, place] = [this.part(), this.stored(), this.context(), this.form(), this.place()];
      let current = true;
      let forget: (() => void) | undefined;
      onCleanup(() => {
        current = false;
        forget?.();
      });
      untracked(async () => {
        try {
          const component = await part.load();
          if (!current) return;
          place.clear();
          const placed = place.createComponent(component);
          for (const [name, value] of Object.entries(part.inputs ?? {})) placed.setInput(name, value);
          const block = placed.instance;
          block.load(stored, context);
          this.#placed.set(placed);
          forget = form?.register(this.name(), { isValid: () => block.check() });
        } catch (error) {
          this.#logger.setLoggerError('embedded-part', this.name(), error);
        }
      });
    });
  }

  /** What the form sends for the block; what was stored, as long as the block is not there. */
  value(): unknown {
    const block = this.#placed()?.instance;
    return block ? block.value() : this.stored();
  }
  beside(): object | undefined {
    return this.#placed()?.instance.beside?.();
  }
}
