import { CdkDrag, CdkDropList, CdkDropListGroup, type CdkDragDrop } from '@angular/cdk/drag-drop';
import { Component, computed, inject, signal } from '@angular/core';
import { MatButtonModule } from '@angular/material/button';
import { MatCheckboxModule } from '@angular/material/checkbox';
import { TranslatePipe, TranslateService } from '@ngx-translate/core';
import { fieldTextKey, settingsOf, type MapField } from '../../../domain/maps/display-to-map-setting.ts';
import { BoundControl } from '../../framework/forms/bound-control.ts';

/** Two lists, the available fields and those on the map. Fields move by the buttons or by dragging. */
@Component({
  selector: 'app-field-picker',
  imports: [CdkDrag, CdkDropList, CdkDropListGroup, MatButtonModule, MatCheckboxModule, TranslatePipe],
  templateUrl: './field-picker.component.html',
  styleUrl: './field-picker.component.scss',
})
export class FieldPickerComponent extends BoundControl {
  readonly #fields = computed(() => (this.field().value() || []) as readonly MapField[]);
  readonly #texts = inject(TranslateService);
  readonly #ticked = signal<readonly string[]>([]);

  protected readonly availableFieldOptionsData = computed(() => this.#fields().filter((one) => !one.is_selected));
  protected readonly targetFieldOptionsData = computed(() => this.#fields().filter((one) => one.is_selected));
  protected readonly lists = computed(() => [
    { name: 'AVAILABLE', isTarget: false, fields: this.availableFieldOptionsData() },
    { name: 'SELECTED', isTarget: true, fields: this.targetFieldOptionsData() },
  ]);

  #textOf(name: string): string | undefined {
    const key = `MAP_LABELS.${fieldTextKey(name)}`;
    const text: string = this.#texts.instant(key);
    return text === key ? undefined : text;
  }
  /** Several columns may have one label: their paths tell them apart. */
  protected nameOf({ label_to_show_in_d2m_settings: name, label_to_show_in_map: label }: MapField): string {
    const known = this.#textOf(label);
    return this.#textOf(name) ?? (known ? `${known} (${name})` : name);
  }

  protected tickedOf(fields: readonly MapField[]): MapField[] {
    return fields.filter((one) => this.#ticked().includes(one.label_to_show_in_d2m_settings));
  }
  protected tick({ label_to_show_in_d2m_settings: name }: MapField, isOn: boolean): void {
    this.#ticked.update((names) => (isOn ? [...names, name] : names.filter((one) => one !== name)));
  }

  /** Without a place they go to the end of the list. */
  protected move(moved: readonly MapField[], toTarget: boolean, place = Infinity): void {
    const [available, selected] = this.lists().map(({ fields, isTarget }) =>
      fields.filter((one) => !moved.includes(one)).toSpliced(place, 0, ...(isTarget === toTarget ? moved : [])),
    );
    for (const one of moved) this.tick(one, false);
    this.field().change(settingsOf(available!, selected!));
  }

  protected dropped({ item, currentIndex }: CdkDragDrop<unknown, unknown, MapField>, toTarget: boolean): void {
    this.move([item.data], toTarget, currentIndex);
  }
}
