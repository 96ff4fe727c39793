export { checkFacility, timesOf } from './event-checks.ts';
export { tellEverybody, tellOfChange } from './event-notices.ts';
export { codesOf } from './event-replies.ts';
export { events } from './events.ts';
export { eventOf } from './first-events.ts';
export { visibleEvents } from './visible-events.ts';
