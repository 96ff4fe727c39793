/** The value at a dotted path, or undefined when a segment is missing. */
export function valueAt(record: unknown, path: string): unknown {
  let value = record;
  for (const step of path.split('.')) {
    if (value === null || typeof value !== 'object') return undefined;
    value = (value as Record<string, unknown>)[step];
  }
  return value;
}

/** The values at a dotted path that may lead through lists. */
export function valuesAt(record: unknown, path: string): unknown[] {
  return path
    .split('.')
    .reduce<unknown[]>((found, step) => found.flat().map((value) => valueAt(value, step)), [record])
    .flat()
    .filter((value) => value !== undefined && value !== null);
}

/** Sets a value at a dotted path, creating missing objects. */
export function setAt(record: object, path: string, value: unknown): void {
  const steps = path.split('.');
  const last = steps.pop()!;
  let target = record as Record<string, unknown>;
  for (const step of steps) {
    const next = target[step];
    target = (next !== null && typeof next === 'object' ? next : (target[step] = {})) as Record<string, unknown>;
  }
  target[last] = value;
}
