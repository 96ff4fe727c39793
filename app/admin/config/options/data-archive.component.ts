import { Component, inject, input, signal } from '@angular/core';
import { TranslatePipe } from '@ngx-translate/core';
import { dataArchive } from '../../../../domain/admin/config/data-archive.ts';
import { Collections } from '../../../core/rest/collections.ts';
import { RightsService } from '../../../core/rights/rights-service.ts';
import { ButtonComponent } from '../../../framework/controls/button.component.ts';
import { bodyOf } from '../../../framework/forms/form-body.ts';
import type { Mode } from '../../../framework/forms/form-context.ts';
import { FormStore } from '../../../framework/forms/form-store.ts';
import { FormComponent } from '../../../framework/forms/form.component.ts';
import { FormFields } from '../../../framework/kinds/form-fields.ts';
import { RecordListComponent } from '../../../framework/lists/record-list.component.ts';
import { dataArchives } from './data-archives.ts';

/** The enterprise's archives, and the form that archives a page. */
@Component({
  selector: 'app-data-archive',
  imports: [ButtonComponent, FormComponent, RecordListComponent, TranslatePipe],
  template: `
    @if (dataArchiveCreate()) {
      <app-form
        inPlace
        [form]="form"
        [layout]="layout"
        (submitted)="createRecord()"
        (cancelled)="dataArchiveCreate.set(false)"
      >
        <h3 before>{{ kind.title | translate }} - {{ 'COMMON_BUTTONS.BUTTON_CREATE' | translate }}</h3>
      </app-form>
    } @else {
      @if (mayArchive) {
        <app-button label="COMMON_BUTTONS.BUTTON_CREATE" icon="plus" (buttonOnClick)="createDataArchive()" />
      }
      <app-record-list [kind]="kind" [toolbar]="false" />
    }
  `,
  styles: `
    :host {
      display: grid;
      grid-template-columns: minmax(0, 1fr);
      gap: var(--gap);
    }
    h3 {
      margin: 0;
      font-size: 1rem;
    }
  `,
})
export class DataArchiveComponent {
  /** Given to every block of a layout. */
  readonly mode = input<Mode>();
  readonly record = input<object>();
  readonly #archives = inject(Collections).of(dataArchive);

  protected readonly kind = dataArchives;
  protected readonly mayArchive = inject(RightsService).can(dataArchives.page, 'EDIT');
  protected readonly dataArchiveCreate = signal(false);
  protected readonly form: FormStore = new FormStore({}, () => ({ mode: 'create', kind: this.kind }));
  protected readonly layout = inject(FormFields).layout(dataArchives, 'create');

  protected createDataArchive(): void {
    this.form.load({});
    this.dataArchiveCreate.set(true);
  }

  protected createRecord(): Promise<boolean> {
    return this.form.submit({
      confirm: 'CONFIG_OPTIONS.CONFIRM_ARCHIVE',
      send: ({ enterprise }) => this.#archives.create({ enterprise, ...bodyOf(this.form, this.layout).body }),
      toast: 'COMMON_TOAST_MESSAGES.TOAST_SUCCESS_EDIT',
      announce: 'posts',
      log: ['DataArchiveComponent', 'submitArchiveData'],
      exit: () => this.dataArchiveCreate.set(false),
    });
  }
}
