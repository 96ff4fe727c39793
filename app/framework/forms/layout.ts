import type { Type } from '@angular/core';
import type { EmbeddedBlock } from './embedded-block.ts';
import type { FormContext, Hook } from './form-context.ts';
import type { FormField, Placed, Values } from './form-field.ts';

/** A component that keeps the value of a field until the form is sent, such as addresses or translations. */
export interface FormPart<T = Values> extends Placed<T> {
  readonly part: () => Promise<Type<EmbeddedBlock<unknown>>>;
  readonly title?: string;
  readonly inputs?: Values;
  /** The id of the record that decides what the part asks for, such as a type. With another one it starts anew. */
  readonly reference?: Hook<number | undefined, T>;
  /** What its value is sent as, when it is not simply the field of the part's name. */
  readonly sendAs?: (value: never, context: FormContext<T>) => object | undefined;
}

/** A component that stores by itself, such as attachments. It gets the inputs `mode` and `record`. */
export interface FormBlock<T = Values> extends Placed<T> {
  readonly block: () => Promise<Type<unknown>>;
  readonly title?: string;
  readonly inputs?: Values;
}

export type LayoutEntry<T = Values> = FormField<T> | FormPart<T> | FormBlock<T>;
/** All that a form or a view shows, in the order in which it is shown. */
export type Layout<T = Values> = readonly LayoutEntry<T>[];

export const isField = <T>(entry: LayoutEntry<T>): entry is FormField<T> => 'control' in entry;

/** Neighbouring fields under one heading, or one part or block. */
export interface LayoutRun {
  readonly key: string;
  readonly title?: string;
  readonly fields: FormField[];
  readonly embedded?: FormPart | FormBlock;
}

export function runsOf(layout: Layout): LayoutRun[] {
  const runs: LayoutRun[] = [];
  for (const [place, entry] of layout.entries()) {
    const title = entry.section === layout[place - 1]?.section ? undefined : entry.section;
    const last = runs.at(-1);
    if (!isField(entry)) runs.push({ key: entry.name, title, fields: [], embedded: entry });
    else if (last && !last.embedded && entry.section === layout[place - 1]?.section) last.fields.push(entry);
    else runs.push({ key: entry.name, title, fields: [entry] });
  }
  return runs;
}
