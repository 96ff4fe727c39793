/** As the date formats show them: years, days and months, these by number or name. */
const DAY =
  String.raw`\d{1,4}-(?:\d{1,2}|\p{L}[\p{L}\p{M}.॰]+)-\d{1,4}` +
  String.raw`|\d\d(?<mark>[/.])\d\d\k<mark>\d{4}` +
  String.raw`|\p{L}[\p{L}\p{M}.॰]+ \d{1,2}, \d{4}`;
const TIME = String.raw`\d{1,2}:\d\d(?: [AP]M)?(?: [A-Z]{2,5}(?![\p{L}\d]))?`;
const DATES = new RegExp(
  String.raw`(?<![\p{L}\d-])(?<day>${DAY})(?![\p{L}\d-])(?: (?<time>${TIME}))?(?<dash> [–-](?= ))?`,
  'gu',
);

const whole = (text: string) => `<span class="date">${text}</span>`;

/**
 * In escaped text, keeps each date on one line, and its time beside it. Where there is no room for both, the time takes the
 * next line; the dash of a period ends a line and begins none.
 */
export const withWholeDates = (markup: string): string =>
  markup.replace(DATES, (...found) => {
    const { day, time, dash = '' } = found.at(-1) as { day: string; time?: string; dash?: string };
    return time ? `<span class="moment">${whole(day)} ${whole(time + dash)}</span>` : whole(day + dash);
  });
