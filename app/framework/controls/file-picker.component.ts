/*
 * Lets a person pick one file through a hidden native input, and shows its name and size. `take`
 * checks the pick and either shows the refusal or passes the file to `#keep`, which `drop` also
 * uses to remove it. The file is held twice, in a signal for the template and in the inherited
 * control for `value`, so both must change together. The name of a file that the record already
 * has is shown until another is picked or it is removed.
 */
import { Component, computed, input, signal } from '@angular/core';
import { MatButtonModule } from '@angular/material/button';
import { TranslatePipe } from '@ngx-translate/core';
import { acceptText, type FileTypes, refusalOf, sizeText } from './accepted-file.ts';
import { FieldControl, REQUIRED, type FieldMessage } from './field-control.ts';
import { FieldMessageComponent } from './field-message.component.ts';

/** A file from the device, with its name and size. One that can't be taken is refused at once. */
@Component({
  selector: 'app-file-picker',
  imports: [FieldMessageComponent, MatButtonModule, TranslatePipe],
  styleUrl: './field-control.scss',
  styles: `
    .picker,
    .file {
      display: flex;
      align-items: center;
      gap: 0 8px;
      min-height: 48px;
    }
    .picker {
      flex-wrap: wrap;
    }
    .file {
      min-width: 0;
    }
    .name {
      min-width: 0;
      overflow: hidden;
      text-overflow: ellipsis;
      white-space: nowrap;
    }
    .size {
      flex: none;
      color: var(--muted-text-color);
      font-size: 0.8125rem;
    }
  `,
  template: `
    <div class="picker" [attr.id]="nameId()">
      <button matButton="outlined" type="button" [disabled]="disabled()" (click)="chooser.click()">
        <i class="fas fa-paperclip" aria-hidden="true"></i>
        {{ label() || 'COMMON_BUTTONS.BUTTON_FILE' | translate }}{{ mandatory() ? ' *' : '' }}
      </button>
      <input #chooser [id]="id()" type="file" hidden [accept]="accepted()" (change)="take(chooser)" />
      @if (name(); as name) {
        <div class="file">
          <span class="name" [title]="name">{{ name }}</span>
          @if (size(); as size) {
            <span class="size">{{ size }}</span>
          }
          @if (!disabled()) {
            <button
              matIconButton
              type="button"
              (click)="drop()"
              [attr.aria-label]="('COMMON_BUTTONS.BUTTON_REMOVE' | translate) + ' ' + name"
            >
              <i class="fas fa-xmark" aria-hidden="true"></i>
            </button>
          }
        </div>
      }
    </div>
    @if (message(); as fault) {
      <app-field-message class="fault" role="alert" [message]="fault" />
    }
  `,
})
export class FilePickerComponent extends FieldControl<File | undefined> {
  /**
   * Used twice: as the filter of the native chooser, which a person can get round there, and again
   * in `take`, which decides.
   */
  readonly accept = input<FileTypes>();
  /** In bytes. */
  readonly maxsize = input<number>();
  /** The name of the file that the record has already. */
  readonly filename = input('');
  readonly nameId = input<string>();

  protected readonly accepted = computed(() => acceptText(this.accept()));
  readonly #file = signal<File | undefined>(undefined);
  readonly #dropped = signal(false);
  /**
   * A picked file goes first. After a removal the record's name stays hidden, even when a later
   * pick is removed too.
   */
  protected readonly name = computed(() => this.#file()?.name ?? (this.#dropped() ? '' : this.filename()));
  /**
   * Stays undefined for the record's own file, of which just the name is known, and the template
   * then leaves the size out.
   */
  protected readonly size = computed(() => {
    const file = this.#file();
    return file && sizeText(file.size);
  });

  constructor() {
    super(undefined);
  }

  /**
   * Empties both places that hold the file. Unlike `drop`, it emits no `valueChange` and leaves
   * `#dropped` as it is.
   */
  override clearSelectInput(): void {
    this.#file.set(undefined);
    super.clearSelectInput();
  }

  protected take(chooser: HTMLInputElement): void {
    // Read before the input is reset, which empties its list of files.
    const file = chooser.files?.[0];
    // The same file can be chosen again after it was removed.
    chooser.value = '';
    if (!file) return;
    const refusal = refusalOf(file, this.accept(), this.maxsize());
    // A refused file changes nothing but the message: the earlier pick stays, and no change is
    // emitted.
    if (refusal) this.showMessage(refusal);
    else this.#keep(file);
  }
  protected drop(): void {
    // Needed beside the empty file, or `name` would fall back to the record's file and a mandatory
    // picker would still count as filled.
    this.#dropped.set(true);
    this.#keep(undefined);
  }

  protected fault(): FieldMessage | undefined {
    // Tests the name and not the value, so a file that the record already has satisfies a
    // mandatory picker while the value is undefined.
    return this.mandatory() && !this.name() ? REQUIRED : undefined;
  }

  #keep(file: File | undefined): void {
    this.#file.set(file);
    // No element is bound to this control, so its value is written by hand, and before `change`,
    // so that listeners already read the new one.
    this.control.setValue(file, { emitEvent: false });
    this.change(file);
  }
}
