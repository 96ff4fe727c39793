export { deliveries, type Delivery } from './deliver.ts';
export { notify, quoteAnew, withdraw, type Notice } from './notify.ts';
export { checkedObject, collectionOf, objectTypeOf } from './object-references.ts';
