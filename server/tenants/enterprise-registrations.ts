import { ACCOUNT_REFUSALS } from '../../domain/users/account-refusals.ts';
import { enterpriseRegistration, type EnterpriseRegistration } from '../../domain/tenants/enterprise-registration.ts';
import { badRequest, notAllowed, Refusal, ruleBroken } from '../engine/http/refusal.ts';
import { page } from '../engine/pages/page.ts';
import { cleanBody } from '../engine/records/clean-body.ts';
import { collection, type Action } from '../engine/records/collection.ts';
import { storeUploads } from '../engine/records/uploads.ts';
import { Tries } from '../users/tries.ts';

const applications = new Tries('enterprise registration', 10, 60);

/** Organisations apply before anyone there has an account. */
const apply: Action<EnterpriseRegistration> = {
  anonymous: true,
  async run(work, { body, files, ip }) {
    if (await applications.spent(work.tx, ip, work.now)) throw ruleBroken(ACCOUNT_REFUSALS.TOO_MANY_TRIES, 'Too many registrations');
    await applications.add(work.tx, ip, work.now);
    const platform = (await work.server.enterpriseNames()).get(0)!;
    const draft = await cleanBody(enterpriseRegistration, body, ['is_active', 'is_rejected'], true);
    await storeUploads(enterpriseRegistration, draft, files, platform.enterprise_id, work);
    const { _id } = await work.records.insert(enterpriseRegistration, { ...draft, enterprise: platform, is_active: false, is_rejected: false });
    return { _id };
  },
};

export default [
  collection(enterpriseRegistration, {
    scope: 'platform',
    access: {
      read: 'right',
      write: async ({ caller, server }, _enterpriseId, record) =>
        record !== undefined && (await server.rights.can(caller, 'ENTERPRISE_REGISTRATION_APPROVALS', 'APPROVE')),
    },
    actions: { Apply: apply },
    /** All that happens to a registration is one decision. */
    async beforeWrite(draft, work, before) {
      const decision = draft.is_active ? 'is_active' : draft.is_rejected ? 'is_rejected' : undefined;
      if (!before || !decision || (draft.is_active && draft.is_rejected)) throw badRequest('Approve or reject?');
      // Of two who decide at once, the second must see what the first has said.
      await work.tx.query('select pg_advisory_xact_lock(hashtext($1))', ['enterprise registrations']);
      const now = await work.records.get(enterpriseRegistration, before._id);
      if (now?.is_active || now?.is_rejected) throw new Refusal(409, 'It has been decided already');
      for (const field of Object.keys(draft) as (keyof EnterpriseRegistration)[]) if (field !== decision) delete draft[field];
    },
    beforeRemove() {
      throw notAllowed();
    },
  }),
  page('ENTERPRISE_REGISTRATION_APPROVALS', {
    names: { en: 'Enterprise registrations', hd: 'संस्था पंजीकरण', sp: 'Registros de entidades' },
    application: 'CORE_FEATURES_MANAGER',
    route: '/enterprises/registrations',
    tables: ['enterpriseregistrations'],
    access: { platform: ['VIEW', 'APPROVE'] },
    places: [{ menu: 'ENTERPRISES', icon: 'clipboard-check', order: 40 }],
  }),
];
