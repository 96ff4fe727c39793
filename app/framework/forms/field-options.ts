import { computed, effect, inject, Injector, runInInjectionContext, signal, untracked, type Signal } from '@angular/core';
import { LoggerService } from '../../core/logger.ts';
import { follow, type FormField, type Options, type Values } from './form-field.ts';
import type { FormStore } from './form-store.ts';

const sameEntries = (a: readonly unknown[], b: readonly unknown[]) => a.length === b.length && a.every((entry, i) => Object.is(entry, b[i]));

/**
 * The options of a field. They are asked for when the field appears and when a field that they depend on changes; an
 * answer that comes too late is dropped. Runs where `inject()` works.
 */
export function fieldOptions(field: Signal<FormField>, form: Signal<FormStore>): Signal<Options> {
  const logger = inject(LoggerService);
  const injector = inject(Injector);
  const options = signal<Options>([]);
  const grounds = computed(() => (field().dependsOn ?? []).map((name) => form().get(name)), { equal: sameEntries });
  effect((onCleanup) => {
    grounds();
    const { name, options: source } = field();
    const values: Values = untracked(() => form().values());
    let current = true;
    onCleanup(() => (current = false));
    const take = (loaded: Options | undefined) => {
      if (current) options.set(loaded ?? []);
    };
    untracked(() => {
      const answer = runInInjectionContext(injector, () => follow(source, values));
      if (answer instanceof Promise) answer.then(take, (error: unknown) => logger.setLoggerError('form-field', name, error));
      else take(answer);
    });
  });
  return options;
}
