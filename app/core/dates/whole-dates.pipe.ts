import { Pipe, type PipeTransform } from '@angular/core';
import { withWholeDates } from '../../../domain/dates/whole-dates.ts';
import { escapeMarkup } from '../../../domain/records/phone-list-lines.ts';

/** Plain text for `[innerHTML]`, in which dates stay on one line. */
@Pipe({ name: 'wholeDates' })
export class WholeDatesPipe implements PipeTransform {
  readonly transform = (text: string): string => withWholeDates(escapeMarkup(text));
}
