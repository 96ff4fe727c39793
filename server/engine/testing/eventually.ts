import { vi } from 'vitest';

/** Repeats the assertions until they hold. `vi.waitFor` alone gives up after a second, which a busy machine exceeds. */
export const eventually = <T>(check: () => T | Promise<T>): Promise<T> => vi.waitFor(check, { timeout: 120_000 });
