import { NgTemplateOutlet } from '@angular/common';
import { Component, computed, inject, input, linkedSignal, signal } from '@angular/core';
import { TranslatePipe, TranslateService } from '@ngx-translate/core';
import { valueAt } from '../../../domain/records/paths.ts';
import { BoundControl } from '../forms/bound-control.ts';
import type { Following } from '../forms/form-context.ts';
import { withValue } from '../forms/form-store.ts';
import {
  type Flag,
  type FlagGroup,
  type FlagRow,
  flagsIn,
  linkedFlags,
  rowsWith,
  withEveryFlag,
  withFlags,
} from './flag-matrix.ts';
import { InputComponent } from './input.component.ts';
import { plain } from './option.ts';

/** More rows or sections than this get a search box. */
const MANY = 12;
/** A search opens the sections that it finds when there are no more than these. */
const FEW = 5;

/** Groups of rows of check boxes. Only open sections are rendered, and with native boxes: there can be thousands. */
@Component({
  selector: 'app-flag-matrix-field',
  imports: [InputComponent, NgTemplateOutlet, TranslatePipe],
  templateUrl: './flag-matrix-field.component.html',
  styleUrl: './flag-matrix-field.component.scss',
  host: { role: 'group', '[attr.aria-label]': 'text(field().label())' },
})
export class FlagMatrixFieldComponent extends BoundControl {
  readonly groups = input.required<Following<readonly FlagGroup[]>>();

  readonly #texts = inject(TranslateService);
  readonly #searchNames = new Map<string, string>();
  readonly #all = computed(() => this.field().form().follow(this.groups()));
  protected readonly search = signal('');
  /** The sections that the person has opened or closed since the search last changed. */
  readonly #toggled = linkedSignal({ source: this.search, computation: (): Record<number, boolean> => ({}) });

  protected readonly searchable = computed(
    () => this.#all().reduce((count, { rows }) => count + (rows.length || 1), 0) > MANY,
  );
  protected readonly sections = computed(() => {
    const text = plain(this.search().trim());
    const nameOf = (label?: string) => this.#searchName(label);
    return this.#all().flatMap((group, place) => {
      const rows = rowsWith(group, text, nameOf);
      return rows.length || nameOf(group.label).includes(text)
        ? { group, place, rows, flags: group.counted ?? flagsIn(group.rows) }
        : [];
    });
  });
  /** For each section that is shown, how many of its flags are on. */
  protected readonly counts = computed(() =>
    this.sections().map(({ flags }) => ({ on: flags.filter((flag) => this.isOn(flag)).length, all: flags.length })),
  );

  sent(): object | undefined {
    const field = this.field();
    const { name, send } = field.declared();
    if (field.locked() || send !== undefined || name.startsWith('$')) return undefined;
    return withValue({}, name, withEveryFlag(field.value(), this.#all()));
  }

  protected text(label = ''): string {
    return label && (this.#texts.instant(label) as string);
  }
  protected isOn({ path }: Flag): boolean {
    return !!valueAt(this.field().value(), path);
  }
  protected isOpen(place: number): boolean {
    return this.#toggled()[place] ?? (!!this.search().trim() && this.sections().length <= FEW);
  }
  protected toggle(place: number): void {
    this.#toggled.update((toggled) => ({ ...toggled, [place]: !this.isOpen(place) }));
  }
  protected set(group: FlagGroup, flag: Flag, box: HTMLInputElement): void {
    this.field().change(withFlags(this.field().value(), this.#linked(group, flag, box.checked), box.checked));
    // The field's `changed` hook may have undone the change, which no binding would notice.
    box.checked = this.isOn(flag);
  }
  protected isFull(row: FlagRow): boolean {
    return flagsIn([row]).every((flag) => flag.locked || this.isOn(flag));
  }
  protected setRow(group: FlagGroup, row: FlagRow): void {
    const on = !this.isFull(row);
    const flags = flagsIn([row]).flatMap((flag) => (flag.locked ? [] : this.#linked(group, flag, on)));
    this.field().change(withFlags(this.field().value(), flags, on));
  }

  #linked(group: FlagGroup, flag: Flag, on: boolean): Flag[] {
    return linkedFlags(group, flag, on, (one) => this.isOn(one));
  }
  #searchName(label = ''): string {
    if (!this.#searchNames.has(label)) this.#searchNames.set(label, plain(this.text(label)));
    return this.#searchNames.get(label)!;
  }
}
