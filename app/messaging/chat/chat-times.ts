import { inject, Injectable } from '@angular/core';
import { TranslateService } from '@ngx-translate/core';
import { dateFormatsEnum } from '../../../domain/constants/vocabulary.ts';
import { showDate } from '../../../domain/dates/date-text.ts';
import { moved, offsetMinutes, offsetText } from '../../../domain/dates/utc-offset.ts';
import { DatesService } from '../../core/dates/dates-service.ts';

const DAY = 86_400_000;

/** The chat's time labels, in the person's zone and date format. */
@Injectable()
export class ChatTimes {
  readonly #texts = inject(TranslateService);
  readonly #format = inject(DatesService).getLoginUserTimeZoneDateFormat();
  readonly #offset = offsetMinutes(offsetText(this.#format.timeZoneDescription));

  day(time: string | number): number {
    return Math.floor(this.#inZone(time).getTime() / DAY);
  }
  clock(time: string): string {
    return showDate(this.#inZone(time), dateFormatsEnum.HOURS_MINS);
  }
  full(time: string, pattern = `${this.#format.dateFormat} ${dateFormatsEnum.HOURS_MINS}`): string {
    return `${showDate(this.#inZone(time), pattern)} ${this.#format.timeZoneCode}`;
  }

  /** Nothing for a day after today, which only a wrong clock gives. */
  separator(time: string): string {
    const distance = this.day(Date.now()) - this.day(time);
    if (distance < 0) return '';
    if (distance > 1) return showDate(this.#inZone(time), this.#format.dateFormat);
    return this.#texts.instant(distance ? 'NEW_VARIABLES.YESTEDAY' : 'NEW_VARIABLES.TOADY') as string;
  }
  /** For the list of conversations. */
  short(time: string): string {
    return this.day(time) >= this.day(Date.now()) ? this.clock(time) : this.separator(time);
  }

  #inZone(time: string | number): Date {
    return moved(new Date(time), this.#offset);
  }
}
