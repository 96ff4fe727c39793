import { inject } from '@angular/core';
import { dateFormatsEnum } from '../../../../domain/constants/vocabulary.ts';
import { endAfter, wholeMinute } from '../../../../domain/dates/time-window.ts';
import { endedBy, hasEnded, type AssetPriceEntry } from '../../../../domain/media/asset-price.ts';
import type { DigitalAsset } from '../../../../domain/media/digital-asset.ts';
import { amountText } from '../../../core/amounts.ts';
import { DatesService } from '../../../core/dates/dates-service.ts';
import { currencies } from '../../../framework/field-groups/currency-options.ts';
import type { FormContext } from '../../../framework/forms/form-context.ts';
import type { KindField } from '../../../framework/forms/form-declaration.ts';
import { lineTable } from '../../../framework/lines/lines-declaration.ts';

type Zoned = Pick<AssetPriceEntry, 'time_zone_code' | 'time_zone_description'>;

const DAY = 24 * 60;

/** The zone that is chosen in the form, else the person's own. */
function chosenZone({ values: { time_zone } }: FormContext<DigitalAsset>): Zoned {
  const own = inject(DatesService).getLoginUserTimeZoneDateFormat();
  return time_zone?.description
    ? { time_zone_code: time_zone.lookup_name, time_zone_description: time_zone.description }
    : { time_zone_code: own.timeZoneCode, time_zone_description: own.timeZoneDescription };
}

/** The wall clock of a zone at an instant. */
function clockIn(instant: string, description: string): Date {
  const dates = inject(DatesService);
  const { utcMinutes, utcMinutesSign } = dates.getUTCMinuteAndSign(description);
  return dates.convertDateToUserTimeZone(instant, utcMinutes, utcMinutesSign);
}

/** An entry that is opened again keeps its dates as they were written, and means them in the zone chosen now. */
function inChosenZone(entry: AssetPriceEntry, context: FormContext<DigitalAsset>): Partial<AssetPriceEntry> {
  const [dates, zone, written] = [inject(DatesService), chosenZone(context), entry.time_zone_description];
  if (!written || written === zone.time_zone_description) return zone;
  const { utcMinutes, utcMinutesSign } = dates.getUTCMinuteAndSign(zone.time_zone_description ?? '');
  const moved = (instant: string) =>
    dates.convertUserTimeZoneDateToUTC(clockIn(instant, written), utcMinutes, utcMinutesSign);
  return { ...zone, start_datetime: moved(entry.start_datetime), end_datetime: moved(entry.end_datetime) };
}

const moment = (name: 'start_datetime' | 'end_datetime', label: string): KindField<AssetPriceEntry> => ({
  label,
  zone: ({ values }) => values.time_zone_description ?? undefined,
  view: {
    text: ({ values }) => {
      const dates = inject(DatesService);
      if (!values.time_zone_description) return dates.dbTimezoneFormatWithHours(values[name]);
      const clock = clockIn(values[name]!, values.time_zone_description);
      return `${dates.convertDateToUserFormat(clock, dateFormatsEnum.HOURS_MINS)} ${values.time_zone_code}`;
    },
  },
});

/** The periods of one price. With `ended`, a stored period that is over opens in that dialog and can't be changed. */
export const priceTable = (label: string, dialogs: { add: string; update: string; ended?: string }) =>
  lineTable<AssetPriceEntry, DigitalAsset>({
    label,
    name: 'CRM_OPPORTUNITIES.CRM_PRICE',
    fields: {
      currency_code: {
        label: 'COMMON_FIELDS.CURRENCY',
        control: 'select',
        options: currencies,
        view: { text: ({ values }) => values.currency_code?.lookup_name },
      },
      price: { label: 'CRM_OPPORTUNITIES.CRM_PRICE', view: { text: ({ values }) => amountText(values.price) } },
      start_datetime: {
        ...moment('start_datetime', 'COMMON_FIELDS.START_DATE'),
        // While the asset is new, the end follows the start.
        changed: ({ values, parent }) => (parent?._id ? {} : { end_datetime: endAfter(values.start_datetime, DAY) }),
      },
      end_datetime: {
        ...moment('end_datetime', 'COMMON_FIELDS.END_DATE'),
        checksAtOnce: true,
      },
      is_hold: { label: 'DIGITAL_ASSETS.IS_HOLD' },
    },
    start: (context) => {
      const now = wholeMinute(new Date());
      return { ...chosenZone(context), start_datetime: now, end_datetime: endAfter(now, DAY) };
    },
    reopened: inChosenZone,
    onAdd: endedBy,
    isReadOnly: (entry, { mode }) => !!dialogs.ended && mode === 'edit' && hasEnded(entry, new Date()),
    ids: { ADD: { dialog: dialogs.add }, EDIT: { dialog: dialogs.update }, VIEW: { dialog: dialogs.ended } },
  });
