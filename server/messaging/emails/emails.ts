import { email, type Email } from '../../../domain/messaging/email.ts';
import { badRequest, notAllowed, unlessRefused } from '../../engine/http/refusal.ts';
import { page } from '../../engine/pages/page.ts';
import { collection } from '../../engine/records/collection.ts';
import { findReadable } from '../../engine/records/read-records.ts';
import { aboutOpenRecords, checkedObject, collectionOf } from '../../notifications/index.ts';
import { deliver, statusOf } from './delivery.ts';
import { NOBODY, ownerOfObject, recipientsOf } from './recipients.ts';

export default [
  page('EMAILS', {
    names: { en: 'E-mails', hd: 'ईमेल', sp: 'Correos', te: 'ఇమెయిల్‌లు' },
    application: 'MESSAGING',
    route: '/emails/emails/list',
    tables: ['emails'],
    access: { admin: ['VIEW', 'CREATE', 'EDIT', 'DELETE', 'PUBLISH'] },
    places: [{ menu: 'MESSAGES', icon: 'envelope', order: 50 }],
  }),

  collection(email, {
    visible: (asked) => aboutOpenRecords(asked, email, 'created_by._id'),
    hidden: () => ['delivery'],
    async beforeWrite({ draft, work, before }) {
      const { type } = draft;
      delete draft.type;
      if (!before) draft.object = await checkedObject(work, draft.object);
      const { object, enterprise, cc } = { ...before, ...draft } as Email;
      if (type !== 'PUBLISH') {
        if (type || !before) Object.assign(draft, { email_status: await statusOf(work, 'DRAFT'), delivery: undefined });
        return;
      }
      for (const id of [enterprise.enterprise_id, await ownerOfObject(work, object)])
        if (!(await work.server.rights.can(work.caller, 'EMAILS', 'PUBLISH', id))) throw notAllowed();
      // A pick list may offer by name what is closed otherwise, such as private groups.
      const about = collectionOf(work, object.object_type.page_name)!;
      if (!(await unlessRefused(findReadable(about, Number(object.object_id), work)))) throw notAllowed();
      // Starting again would mail the first people twice.
      if (before?.delivery) return;
      const addresses = [...new Set([...(await recipientsOf(work, object)), ...(cc ? [cc] : [])])];
      if (!addresses.length) throw badRequest('Nobody would get it', NOBODY);
      draft.email_status = await statusOf(work, 'SENDING');
      draft.count_recipients = addresses.length;
      draft.delivery = { waiting: addresses };
    },
    afterWrite({ record, work: { server, afterCommit } }) {
      if (record.delivery) afterCommit(() => deliver(server, record));
    },
  }),
];
