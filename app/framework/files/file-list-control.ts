import { computed, Directive, inject, signal } from '@angular/core';
import { SpokenNotices } from '../../core/notices/spoken-notices.ts';
import type { FieldMessage } from '../controls/field-control.ts';
import { BoundControl } from '../forms/bound-control.ts';
import type { FileSpec } from '../forms/record-files.ts';

/** For controls of several files: the stored ones, then those that will be sent with the form. */
@Directive()
export abstract class FileListControl<Stored> extends BoundControl {
  readonly #spoken = inject(SpokenNotices);
  protected readonly entries = computed(() => (this.field().value() || []) as readonly (Stored | File)[]);
  protected readonly message = signal<FieldMessage | undefined>(undefined);

  protected picked(chooser: HTMLInputElement): readonly File[] {
    const files = Array.from(chooser.files ?? []);
    // The same file can be chosen again after it was removed.
    chooser.value = '';
    return files;
  }

  /** Adds the files that aren't refused, as far as there is room. */
  protected add(files: readonly File[], refusal: (file: File) => FieldMessage | undefined): void {
    const refusals = files.map(refusal);
    const all = [...this.entries(), ...files.filter((_, i) => !refusals[i])];
    const { most } = (this.field().declared().spec as Required<FileSpec>).many;
    this.message.set(all.length > most ? { text: 'FILES.TOO_MANY', values: { most } } : refusals.find(Boolean));
    this.field().change(all.slice(0, most));
  }

  protected remove(entry: Stored | File): void {
    this.message.set(undefined);
    this.field().change(this.entries().filter((other) => other !== entry));
    this.#spoken.say('COMMON_TOAST_MESSAGES.TOAST_SUCCESS_REMOVE');
  }
}
