export { holdersOf, opens } from './deciders.ts';
export { deliveries, signal, type Delivery } from './deliver.ts';
export { followAccess, readersOf } from './follow-access.ts';
export { isAbout, nameAnew, notify, quoteAnew, withdraw, type Notice } from './notify.ts';
export { standingOf as profileStanding } from './registration-notices.ts';
export { aboutOpenRecords, checkedObject, collectionOf, objectTypeOf } from './object-references.ts';
