import type { LocaleInput } from 'fullcalendar';

/** The calendar's library has no Telugu of its own. */
export const telugu: LocaleInput = {
  code: 'te',
  prevText: 'మునుపటి',
  nextText: 'తదుపరి',
  todayText: 'ఈరోజు',
  yearText: 'సంవత్సరం',
  monthText: 'నెల',
  weekTextLong: 'వారం',
  weekTextShort: 'వా',
  dayText: 'రోజు',
  listText: 'కార్యక్రమాలు',
  allDayText: 'రోజంతా',
  moreLinkText: (count) => `+${count} మరిన్ని`,
  noEventsText: 'కార్యక్రమాలు లేవు',
};
