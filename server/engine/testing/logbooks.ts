import { file, list, number, reference, text } from '../../../domain/records/fields.ts';
import { core } from '../../../domain/records/record-core.ts';
import type { TenantRecord } from '../../../domain/records/references.ts';
import { collection } from '../records/collection.ts';
import { inCircle } from '../session/caller.ts';
import { boat } from './boat.ts';

/** Read by its author and those named in it, and by nobody else: not by administrators either. */
export interface Logbook extends TenantRecord {
  title: string;
  readers?: number[];
  cost?: number;
  status?: string;
  booked_to?: object;
  kept_by?: object;
  film_path?: string;
  film_name?: string;
}

const logbook = core<Logbook>({
  path: 'logbooks',
  display: 'title',
  search: ['title', 'cost'],
  page: boat.page,
  fields: {
    title: text(),
    readers: list(),
    cost: number({ decimals: true }),
    status: text(),
    film_path: file('film', 'film_name'),
    booked_to: reference('financeglaccountcodes', { copy: ['gl_account_name'] }),
    kept_by: reference('usertypes', { copy: ['createdAt'] }),
  },
});

export const logbooks = collection(logbook, {
  access: { read: 'external', write: 'own', fields: ['title', 'readers', 'cost', 'film_path', 'booked_to', 'kept_by'] },
  visible: ({ work: { caller } }) => ({
    any: ['readers', 'created_by._id'].map((path) => ({ path, is: caller.profileId })),
  }),
  hidden: ({ work: { caller }, listedIn }) => (inCircle(caller, 'members', listedIn) ? [] : ['cost']),
  actions: {
    touch: { openTo: 'external', run: ({ work, id }) => work.records.update(logbook, id!, {}) },
    approve: { right: 'EDIT', run: ({ work, id }) => work.records.update(logbook, id!, { status: 'APPROVED' }) },
  },
});

/** Open to guests, who may write only a little. */
export const guestbook = collection(
  core<TenantRecord & { greeting: string }>({ path: 'guestbook', display: 'greeting', fields: { greeting: text() } }),
  { access: { create: 'guests', write: 'nobody', fields: ['greeting'] } },
);
