import type { Values } from './form-field.ts';

const isGroup = (value: unknown): value is Values =>
  value !== null && typeof value === 'object' && !Array.isArray(value) && !('lookup_id' in value) && !('ID' in value);

/** Groups of values are merged at any depth; lists and chosen options are replaced whole. */
export const merged = (below: Values, above: Values): Values =>
  Object.entries(above).reduce((all, [name, value]) => {
    const before = all[name];
    return { ...all, [name]: isGroup(before) && isGroup(value) ? merged(before, value) : value };
  }, below);
