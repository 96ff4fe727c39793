import type { Type } from '@angular/core';
import type { BoundControl } from './bound-control.ts';
import type { Mode } from './form-context.ts';
import { isField, type Layout } from './layout.ts';

/** A control whose code comes with the first form that shows it. */
export type LazyControl = () => Promise<Type<BoundControl>>;

/** Controls that fields name by a word. One that a single area needs is given to the field directly instead. */
export const LAZY_CONTROLS = {
  // One line for each: `name: () => import('…').then((file) => file.Component),`
  amount: () => import('../controls/amount-field.component.ts').then((file) => file.AmountFieldComponent),
  phone: () => import('../controls/phone-field.component.ts').then((file) => file.PhoneFieldComponent),
  files: () => import('../files/files-field.component.ts').then((file) => file.FilesFieldComponent),
  lines: () => import('../lines/lines-field.component.ts').then((file) => file.LinesFieldComponent),
  richtext: () => import('../controls/rich-text-field.component.ts').then((file) => file.RichTextFieldComponent),
  duration: () => import('../controls/duration-field.component.ts').then((file) => file.DurationFieldComponent),
  checks: () => import('../controls/check-group-field.component.ts').then((file) => file.CheckGroupFieldComponent),
  color: () => import('../controls/color-field.component.ts').then((file) => file.ColorFieldComponent),
  secret: () => import('../controls/secret-field.component.ts').then((file) => file.SecretFieldComponent),
  flags: () => import('../controls/flag-matrix-field.component.ts').then((file) => file.FlagMatrixFieldComponent),
} as const satisfies Readonly<Record<string, LazyControl>>;

export type LazyControlKind = keyof typeof LAZY_CONTROLS;

/** Starts loading the code of what a layout shows, while the record itself is still being read. */
export function loadAhead(layout: Layout, mode: Mode): void {
  for (const entry of layout) {
    const load = isField(entry) ? lazyControlOf(entry.control) : 'part' in entry ? entry.part : entry.block;
    // Forms place their parts even where they are hidden. Other code may not be needed.
    const isCertain = !entry.when || (mode !== 'view' && !isField(entry));
    // A failure is told where the code is used.
    if (load && isCertain) void load().catch(() => undefined);
  }
}

export const lazyControlOf = (control: string | LazyControl): LazyControl | undefined =>
  typeof control === 'function' ? control : (LAZY_CONTROLS as Readonly<Record<string, LazyControl>>)[control];
