export { holdersOf } from './deciders.ts';
export { deliveries, signal, type Delivery } from './deliver.ts';
export { followAccess } from './follow-access.ts';
export { nameAnew, notify, quoteAnew, withdraw, type Notice } from './notify.ts';
export { checkedObject, collectionOf, objectTypeOf } from './object-references.ts';
