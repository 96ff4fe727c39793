/** The kind, for pages that carry out its actions. Its code loads with the first one. */
export const loadEvents = () => import('./events.ts').then((file) => file.events);
export { NextEvent } from './live/next-event.ts';
