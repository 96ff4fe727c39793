import { Component, computed, inject, input } from '@angular/core';
import { TranslatePipe } from '@ngx-translate/core';
import type { PersonRef, StoredRecord } from '../../../domain/records/references.ts';
import { DatesService } from '../../core/dates/dates-service.ts';
import { WholeDatesPipe } from '../../core/dates/whole-dates.pipe.ts';
import { TextForms } from '../../core/texts/text-forms.ts';

/** Who made a record and who changed it last. */
@Component({
  selector: 'app-record-history',
  imports: [TranslatePipe, WholeDatesPipe],
  template: `
    @for (line of lines(); track line.key) {
      <p>
        {{ line.key | translate }}: {{ line.who }}{{ line.who ? ', ' : ''
        }}<span [innerHTML]="line.when | wholeDates"></span>
      </p>
    }
  `,
  styles: `
    :host {
      display: grid;
      gap: 4px;
      color: var(--muted-text-color);
      font-size: 0.8125rem;
    }
  `,
})
export class RecordHistoryComponent {
  readonly record = input.required<StoredRecord>();
  readonly #dates = inject(DatesService);
  readonly #texts = inject(TextForms);

  protected readonly lines = computed(() => {
    const { created_by, createdAt, updated_by, updatedAt } = this.record();
    return [
      this.#line('CREATED', this.#who(created_by), this.#when(createdAt)),
      this.#line('LAST_UPDATED', this.#who(updated_by), this.#when(updatedAt)),
    ].filter((line) => line.when);
  });

  /** The system's own records have no person. */
  #line(event: string, who: string, when: string): { key: string; who: string; when: string } {
    return { key: `COMMON_RECORD_HISTORY.${event}_${who ? 'BY' : 'DATE'}`, who, when };
  }

  #who(person: PersonRef | undefined): string {
    return person ? this.#texts.changeUserNameFormat(person) : '';
  }
  #when(date: string | undefined): string {
    return date ? this.#dates.dbTimezoneFormatWithHours(date) : '';
  }
}
