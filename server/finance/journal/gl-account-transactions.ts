import { glAccountTrx } from '../../../domain/finance/journal/gl-account-trx.ts';
import { journalEntry } from '../../../domain/finance/journal/journal-entry.ts';
import { notAllowed } from '../../engine/http/refusal.ts';
import { route } from '../../engine/http/route.ts';
import { collection } from '../../engine/records/collection.ts';

export default [
  collection(glAccountTrx, {
    access: { write: 'nobody' },
    sort: 'je_date$-1',
    // Lines get their numbers in the order of their ids.
    sortAs: { gl_account_trx_num: '_id' },
  }),
  // The editor reports a removed line by its account code, which many entries share. The ledger changes only when the
  // entry is saved, so the report is acknowledged and nothing more.
  route('PATCH', `api/v1/${glAccountTrx.path}/:code`, {
    async handle({ server, caller }, { params }) {
      if (!(await server.rights.can(caller, journalEntry.page!, 'EDIT', caller.enterprise.enterprise_id)))
        throw notAllowed();
      return { gl_account_code: params['code'] };
    },
  }),
];
