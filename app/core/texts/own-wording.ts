/*
 * Supplies the wording that value texts need, handing codes, flags and dates to the services that
 * know the person's language and formats. Only durations are put together here, from their parts
 * and the session's language.
 */
import { inject, Injectable } from '@angular/core';
import { TranslateService } from '@ngx-translate/core';
import { languageTag } from '../../../domain/admin/config/languages.ts';
import { durationParts } from '../../../domain/dates/duration.ts';
import type { Wording } from '../../../domain/records/value-text.ts';
import { amountSample } from '../amounts.ts';
import { LookupNames } from '../configuration/lookup-names.ts';
import { DatesService } from '../dates/dates-service.ts';
import { session } from '../session/session.ts';
import { flagText } from './flag-text.ts';

/** How values are written for the signed-in person. */
@Injectable({ providedIn: 'root' })
export class OwnWording implements Wording {
  readonly #lookups = inject(LookupNames);
  readonly #dates = inject(DatesService);
  readonly #texts = inject(TranslateService);

  get amountSample(): string {
    return amountSample();
  }
  code({ lookup_id }: { lookup_id: number }, owner?: number): string {
    return this.#lookups.lookupLanguageTranslations(lookup_id, owner);
  }
  flag(on: boolean): string {
    return flagText(on ? 'Yes' : 'No', this.#texts);
  }
  date(value: string, withTime: boolean): string {
    return withTime ? this.#dates.dbTimezoneFormatWithHours(value) : this.#dates.dbTimezoneFormat(value);
  }
  duration(length: number): string {
    const { days: day, hours: hour, minutes: minute } = durationParts(length);
    const language = languageTag(session.language);
    // The keys double as the unit names for number formatting, and their order is that of the
    // text. Parts of zero are dropped, except the minutes of a zero length, which would otherwise
    // give an empty text. In English 1 day, 0 hours and 30 minutes gives "1 day 30 minutes", and 0
    // gives "0 minutes".
    return Object.entries({ day, hour, minute })
      .filter(([unit, count]) => count || (!length && unit === 'minute'))
      .map(([unit, count]) => count.toLocaleString(language, { style: 'unit', unit, unitDisplay: 'long' }))
      .join(' ');
  }
}
