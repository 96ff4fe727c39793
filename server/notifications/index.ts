export { deliveries, signal, type Delivery } from './deliver.ts';
export { nameAnew, notify, quoteAnew, withdraw, withhold, type Notice } from './notify.ts';
export { checkedObject, collectionOf, objectTypeOf } from './object-references.ts';
