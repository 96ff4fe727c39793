import { effect, inject, type Signal, signal, type Type, untracked, type ViewContainerRef } from '@angular/core';
import { LoggerService } from '../../core/logger.ts';
import type { Values } from './form-field.ts';

export interface LazySource<C> {
  readonly load: () => Promise<Type<C>>;
  readonly place: ViewContainerRef;
  readonly inputs: Values;
}

/** Loads a component into a place, anew whenever the source changes. Runs where `inject()` works. */
export function lazyComponent<C>(
  source: () => LazySource<C> | undefined,
  waitFor: (loading: Promise<unknown>) => void,
): { readonly instance: Signal<C | undefined>; readonly failed: Signal<boolean> } {
  const logger = inject(LoggerService);
  const instance = signal<C | undefined>(undefined);
  const failed = signal(false);
  effect((onCleanup) => {
    const wanted = source();
    if (!wanted) return;
    let current = true;
    onCleanup(() => {
      current = false;
      instance.set(undefined);
      wanted.place.clear();
    });
    const place = async () => {
      try {
        const type = await wanted.load();
        if (!current) return;
        const placed = wanted.place.createComponent(type);
        for (const [name, value] of Object.entries(wanted.inputs)) placed.setInput(name, value);
        // Else its texts, and so the names of its buttons, would only come with the next check.
        placed.changeDetectorRef.detectChanges();
        instance.set(placed.instance);
        failed.set(false);
      } catch (error) {
        logger.setLoggerError('form', 'lazyComponent', error);
        failed.set(true);
      }
    };
    untracked(() => waitFor(place()));
  });
  return { instance, failed };
}
