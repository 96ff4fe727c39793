import { Component, computed, inject } from '@angular/core';
import { MatButtonModule } from '@angular/material/button';
import { TranslatePipe } from '@ngx-translate/core';
import type { StoredFile } from '../../../domain/records/fields.ts';
import { valueAt } from '../../../domain/records/paths.ts';
import { MediaUrls } from '../../core/sync/media-urls.ts';
import { acceptText, refusalOf, sizeText } from '../controls/accepted-file.ts';
import { REQUIRED } from '../controls/field-control.ts';
import { FieldMessageComponent } from '../controls/field-message.component.ts';
import type { FileSpec } from '../forms/record-files.ts';
import { FileListControl } from './file-list-control.ts';

/** A field of several files: the stored ones as links, then those that will be sent with the form. */
@Component({
  selector: 'app-files-field',
  imports: [FieldMessageComponent, MatButtonModule, TranslatePipe],
  styleUrl: '../controls/field-control.scss',
  styles: `
    .label,
    .size {
      flex: none;
      color: var(--muted-text-color);
      font-size: 0.8125rem;
    }
    ul {
      margin: 0 0 4px;
      padding: 0;
    }
    li {
      display: flex;
      align-items: center;
      gap: 8px;
      min-height: var(--touch);
    }
    .name {
      overflow: hidden;
      text-overflow: ellipsis;
      white-space: nowrap;
    }
  `,
  template: `
    <div role="group" [attr.aria-label]="field().label() | translate">
      <span class="label"
        >{{ field().label() | translate }}{{ field().required() && !field().locked() ? ' *' : '' }}</span
      >
      <ul>
        @for (row of rows(); track row.entry) {
          <li>
            @if (row.address) {
              <a class="name" target="_blank" rel="noopener" [href]="row.address">{{ row.name }}</a>
            } @else {
              <span class="name">{{ row.name }}</span>
            }
            <span class="size">{{ row.size }}</span>
            @if (!field().locked()) {
              <button
                matIconButton
                type="button"
                [attr.aria-label]="('COMMON_BUTTONS.BUTTON_REMOVE' | translate) + ' ' + row.name"
                (click)="remove(row.entry)"
              >
                <i class="fas fa-xmark" aria-hidden="true"></i>
              </button>
            }
          </li>
        } @empty {
          <li class="size">{{ 'ATTACHMENTS.EMPTY' | translate }}</li>
        }
      </ul>
      @if (!field().locked()) {
        <button matButton="outlined" type="button" (click)="chooser.click()">
          <i class="fas fa-paperclip" aria-hidden="true"></i> {{ 'FILES.ADD' | translate }}
        </button>
        <input #chooser type="file" multiple hidden [accept]="accepted()" (change)="take(chooser)" />
      }
    </div>
    @if (message(); as fault) {
      <app-field-message class="fault" role="alert" [message]="fault" />
    }
  `,
})
export class FilesFieldComponent extends FileListControl<StoredFile> {
  readonly #media = inject(MediaUrls);
  readonly #spec = computed(() => this.field().declared().spec as Required<FileSpec>);
  readonly #kinds = computed(() => this.field().declared().accept ?? (this.#spec().kind === 'image' ? 'image/*' : ''));

  protected readonly accepted = computed(() => acceptText(this.#kinds()));
  protected readonly rows = computed(() =>
    this.entries().map((entry) => {
      const size = sizeText(entry.size);
      if (entry instanceof File) return { entry, size, name: entry.name, address: '' };
      const [folder, file] = [this.#spec().many.folder, this.#spec().name].map((at) => String(valueAt(entry, at)));
      return { entry, size, name: entry.original_name, address: this.#media.imageManipulation(folder!, file) };
    }),
  );

  override isValid(): boolean {
    const isMissing = this.field().required() && !this.entries().length;
    this.message.set(isMissing ? REQUIRED : undefined);
    return !isMissing;
  }

  protected take(chooser: HTMLInputElement): void {
    this.add(this.picked(chooser), (file) => refusalOf(file, this.#kinds(), this.field().declared().maxSize));
  }
}
