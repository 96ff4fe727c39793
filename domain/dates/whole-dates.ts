/** Years, days and months, these by number or name, as dates are shown. */
const DATES = /(?<![\p{L}\d-])\d{1,4}-(?:\d{1,2}|\p{L}[\p{L}\p{M}.]+)-\d{1,4}(?![\p{L}\d-])/gu;

/** In escaped text, keeps each date on one line: it would break at its hyphens. */
export const withWholeDates = (markup: string): string => markup.replace(DATES, '<span class="date">$&</span>');
