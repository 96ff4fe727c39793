import { type ComponentRef, Component, effect, inject, input, type Type, untracked, viewChild, ViewContainerRef } from '@angular/core';
import { LoggerService } from '../../core/logger.ts';
import type { BlockContext, EmbeddedBlock } from './embedded-block.ts';
import type { FormStore } from './form-store.ts';

/** A block that keeps the values of some of a record's fields; its code comes with the first page that shows it. */
export interface EmbeddedPart {
  readonly load: () => Promise<Type<EmbeddedBlock<unknown>>>;
  /** Further inputs of the block. */
  readonly inputs?: Readonly<Record<string, unknown>>;
}

/** Places a block in a form or a view, hands it what is stored, and lets the form ask it like any control. */
@Component({ selector: 'app-embedded-part', template: '<ng-container #place />' })
export class EmbeddedPartComponent {
  readonly name = input.required<string>();
  readonly part = input.required<EmbeddedPart>();
  readonly stored = input<unknown>();
  readonly context = input.required<BlockContext>();
  /** Absent on view pages. */
  readonly form = input<FormStore>();

  readonly #logger = inject(LoggerService);
  protected readonly place = viewChild.required('place', { read: ViewContainerRef });
  #block?: ComponentRef<EmbeddedBlock<unknown>>;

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
          this.#block = place.createComponent(component);
          for (const [name, value] of Object.entries(part.inputs ?? {})) this.#block.setInput(name, value);
          const block = this.#block.instance;
          block.load(stored, context);
          forget = form?.register(this.name(), { isValid: () => block.check() });
        } catch (error) {
          this.#logger.setLoggerError('embedded-part', this.name(), error);
        }
      });
    });
  }

  /** What the form sends for the block; what was stored, as long as the block is not there. */
  value(): unknown {
    return this.#block ? this.#block.instance.value() : this.stored();
  }
  beside(): object | undefined {
    return this.#block?.instance.beside?.();
  }
}
