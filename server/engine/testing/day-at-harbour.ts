import { dayIn } from '../../../domain/dates/utc-offset.ts';

const DAY_MS = 86_400_000;
/** Of the demo company's people, in minutes. */
const OFFSET = 60;

/** The day that it is for the demo company's people, or the one that many days later. In the last hour of UTC's day it is the next. */
export const dayAtHarbour = (daysLater = 0): string =>
  `${dayIn(new Date(Date.now() + daysLater * DAY_MS), OFFSET)}T00:00:00.000Z`;
