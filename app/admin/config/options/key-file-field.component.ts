import { Component, inject, signal } from '@angular/core';
import { TranslatePipe } from '@ngx-translate/core';
import { SECRET_IS_SET } from '../../../../domain/records/fields.ts';
import { valueAt } from '../../../../domain/records/paths.ts';
import { LoggerService } from '../../../core/logger.ts';
import { FilePickerComponent } from '../../../framework/controls/file-picker.component.ts';
import { BoundControl } from '../../../framework/forms/bound-control.ts';

const LARGEST_KEY = 16_000;

/** A secret that comes as a PEM file. Its text travels in the record; without a file the stored key stays. */
@Component({
  selector: 'app-key-file-field',
  imports: [FilePickerComponent, TranslatePipe],
  template: `
    <app-file-picker
      #control
      [label]="field().label()"
      [maxsize]="largest"
      [mandatory]="field().required() && !isSet()"
      (valueChange)="field().form().waitFor(selectFiles($event.value))"
    />
    <p id="importFile">{{ fileName() || ('CONFIG_OPTIONS.JAAS_SERVICE' | translate) }}</p>
    @if (isRefused()) {
      <p class="fault" role="alert">{{ 'GENERAL_SETTINGS.NOT_A_KEY' | translate }}</p>
    } @else if (isSet() && !fileName()) {
      <p><i class="fas fa-lock" aria-hidden="true"></i> {{ 'SECRET.KEPT' | translate }}</p>
    }
  `,
  styles: `
    p {
      margin: 0;
      color: var(--muted-text-color);
      font-size: 0.75rem;
    }
    .fault {
      color: var(--danger-color);
    }
  `,
})
export class KeyFileFieldComponent extends BoundControl {
  readonly #logger = inject(LoggerService);
  protected readonly largest = LARGEST_KEY;
  protected readonly fileName = signal('');
  protected readonly isRefused = signal(false);

  override isValid(): boolean {
    return super.isValid() && !this.isRefused();
  }

  protected isSet(): boolean {
    return valueAt(this.field().form().place().record, this.field().declared().name) === SECRET_IS_SET;
  }

  protected async selectFiles(file: File | undefined): Promise<void> {
    this.fileName.set(file?.name ?? '');
    let key = '';
    try {
      key = (await file?.text()) ?? '';
    } catch (error) {
      this.#logger.setLoggerError('KeyFileFieldComponent', 'change Jaas Private Key File', error);
    }
    this.isRefused.set(!!file && !/-----BEGIN (RSA )?PRIVATE KEY-----/.test(key));
    this.field().change(key || (this.isSet() ? SECRET_IS_SET : ''));
  }
}
