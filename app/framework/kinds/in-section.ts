import type { KindField } from './kind.ts';

/** Fields that stand under one heading. */
export const inSection = <Path extends string>(section: string, fields: Readonly<Record<Path, KindField>>): Record<Path, KindField> =>
  Object.fromEntries(Object.entries<KindField>(fields).map(([path, field]) => [path, { section, ...field }])) as Record<Path, KindField>;
