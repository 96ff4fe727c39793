import type { Changes, FormContext } from './form-context.ts';

/**
 * What a form takes over from a chosen record, such as a person's address. With another choice none of it stays: what
 * the new one doesn't bring is replaced by `otherwise`.
 */
export function broughtValues<T>(
  { values }: FormContext<T>,
  brought: Changes<T> | undefined,
  otherwise: Changes<T>,
): Changes<T> {
  if (!brought && !values['$brought']) return {};
  return { ...(brought ?? otherwise), $brought: !!brought } as Changes<T>;
}
