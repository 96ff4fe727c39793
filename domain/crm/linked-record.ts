type Embedded = Record<string, unknown> | undefined;

/** A record that another one points to, with the parts of it that were sent along. */
export interface LinkedRecord {
  OBJECT_TYPE: string;
  OBJECT_ID: string | number;
  [embedded: string]: unknown;
}

/** Path word, view word, and where the label stands; without that the id is the label. */
const KINDS: Readonly<Record<string, readonly [string, string, string?, string?]>> = {
  TASKS: ['tasks', 'task-view', 'taskObj', 'DESCRIPTION'],
  TICKETS: ['tickets', 'ticket-view', 'ticketObj', 'TICKET_NUMBER'],
  INVOICES: ['invoices', 'invoice-view'],
  RMAS: ['rmas', 'rma-view', 'rmaObj', 'RMA_ID'],
  ORDERS: ['orders', 'order-view', 'orderObj', 'ORDER_NUMBER'],
  OPPORTUNITIES: ['opportunities', 'opportunity-view'],
  QUOTES: ['quotes', 'quote-view', 'quoteObj', 'QUOTE_NUMBER'],
  CUSTOMERS: ['customers', 'customer-view', 'custObj', 'PARTY_NAME'],
  CONTACTS: ['contacts', 'contact-view', 'contact', 'PARTY_NAME'],
};

/** The route of the record's view and the text of its link; nothing for kinds without a view. */
export function getUrlandNameFromObj(linked: LinkedRecord): [] | [url: string, label: string] {
  const kind = KINDS[linked.OBJECT_TYPE];
  if (!kind) return [];
  const [path, view, member, field] = kind;
  const label = member && field ? (linked[member] as Embedded)?.[field] : linked.OBJECT_ID;
  return [`${path}/${linked.OBJECT_ID}/${view}`, String(label ?? '')];
}

export interface ContactRecord {
  CONTACT_LAST_NAME?: string;
  CONTACT_FIRST_NAME?: string;
  CONTACT_TITLE?: unknown;
  contTitle?: { NAME?: string };
}

/** "Last, Title First", as far as the parts are known. */
export function contactName(contact: ContactRecord): string {
  const last = contact.CONTACT_LAST_NAME ? `${contact.CONTACT_LAST_NAME}, ` : '';
  const title = contact.CONTACT_TITLE ? `${contact.contTitle?.NAME ?? ''} ` : '';
  return `${last}${title}${contact.CONTACT_FIRST_NAME ?? ''}`.trim().replace(/,$/, '');
}
