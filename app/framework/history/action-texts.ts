/*
 * Turns one stored history line into display texts: date and action go through the shared field
 * formats, the names and the comment are put together here.
 */
import { inject, Injectable } from '@angular/core';
import { TranslateService } from '@ngx-translate/core';
import type { LogAction } from '../../../domain/records/action-history.ts';
import { FieldTexts } from '../views/field-texts.ts';

/** A history line as people read it. */
export type ActionDisplay = Record<'date_display' | 'action_display' | 'acted_by_display' | 'comment_display', string>;

@Injectable({ providedIn: 'root' })
export class ActionTexts {
  readonly #fields = inject(FieldTexts);
  readonly #texts = inject(TranslateService);

  /**
   * With `acted_by` named "Ann" and `recorded_by` "Bo" "Li", the BY_DEPUTY text gets both names;
   * without `recorded_by` it is "Ann" alone, and without either it is empty.
   */
  of({ action_date, action_taken, acted_by, recorded_by, action_comment }: LogAction): ActionDisplay {
    const name = acted_by?.work_resource_name ?? '';
    const deputy = recorded_by && `${recorded_by.f_name} ${recorded_by.l_name}`;
    return {
      date_display: this.#fields.ofValue(action_date, 'date').text,
      action_display: this.#fields.ofValue(action_taken, 'lookup').text,
      acted_by_display: deputy ? this.#texts.instant('ACTION_HISTORY.BY_DEPUTY', { name, deputy }) : name,
      comment_display: action_comment ?? '',
    };
  }
}
