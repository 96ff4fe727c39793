import type { FieldSpecs } from './fields.ts';

/** The public pictures that a record's lines have: the path of the lines, and that of the folder within a line. */
export const lineFileSpecs = (fields: FieldSpecs) =>
  Object.entries(fields).flatMap(([lines, table]) =>
    table?.kind === 'lines'
      ? Object.entries(table.fields).flatMap(([path, spec]) =>
          spec?.kind === 'image' && spec.public && !spec.many ? [{ lines, path, spec }] : [],
        )
      : [],
  );
