/*
 * Takes registrations from organisations that have no account yet, and ties an approved one to the
 * enterprise made from it. The Apply action turns a visitor's form into an undecided record that
 * belongs to the platform. Later, markMade notes the enterprise on that record, and from then on
 * readers also learn whether it still lacks an administrator.
 */
import { passedOn } from '../../../domain/records/fields.ts';
import { ACCOUNT_REFUSALS } from '../../../domain/admin/users/account-refusals.ts';
import {
  enterpriseRegistration,
  type EnterpriseRegistration,
} from '../../../domain/admin/tenants/enterprise-registration.ts';
import { userProfile } from '../../../domain/admin/users/user-profile.ts';
import { declaredOnly, writableNames } from '../../../domain/records/declared-names.ts';
import type { EnterpriseRef } from '../../../domain/records/references.ts';
import { notValid, Refusal, ruleBroken } from '../../engine/http/refusal.ts';
import { page } from '../../engine/pages/page.ts';
import { checkRecord } from '../../engine/records/check-record.ts';
import { cleanBody } from '../../engine/records/clean-body.ts';
import { collection, type Action, action } from '../../engine/records/collection.ts';
import { resolveRelations } from '../../engine/records/relations.ts';
import { supplement } from '../../engine/records/supplement.ts';
import { storeUploads } from '../../engine/records/uploads.ts';
import { tellOthers } from '../../engine/records/tell-others.ts';
import type { Work } from '../../engine/work.ts';
import { Tries } from '../users/tries.ts';

const applications = new Tries('enterprise registration', 10, 60);

/** Organisations apply before anyone there has an account. */
const apply: Action<EnterpriseRegistration> = action({
  openTo: 'visitors',
  takes: passedOn(writableNames(enterpriseRegistration)),
  async run({ work, values, files, ip }) {
    // Checked before the form is looked at, so a sender who is over the limit causes no further
    // work.
    if (await applications.spent(work.tx, ip, work.now))
      throw ruleBroken(ACCOUNT_REFUSALS.TOO_MANY_TRIES, 'Too many registrations');
    await applications.add(work.tx, ip, work.now);
    // Applicants belong to no enterprise, so the platform, with id 0, owns the record and its
    // files. Its name must be known to the server.
    const platform = (await work.server.enterpriseNames()).get(0)!;
    // The order matters: undeclared fields go first, then relations are resolved, then the whole
    // record is checked. Files are stored after that, so a form that fails the checks leaves none
    // behind.
    const draft = await cleanBody(enterpriseRegistration, declaredOnly(enterpriseRegistration, values), [], true);
    await resolveRelations(enterpriseRegistration, draft, platform.enterprise_id, work);
    await checkRecord(enterpriseRegistration, draft, work);
    await storeUploads(enterpriseRegistration, draft, files, platform.enterprise_id, work);
    // These three fields stand after the draft and so override it: an applicant who sends
    // is_active: true still gets an undecided registration.
    const record = await work.records.insert(enterpriseRegistration, {
      ...draft,
      enterprise: platform,
      is_active: false,
      is_rejected: false,
    });
    await tellOthers({ record, core: enterpriseRegistration, work });
    return { _id: record._id };
  },
});

/** An approved registration becomes one enterprise. */
export async function markMade({ records }: Work, id: number, made_enterprise: EnterpriseRef): Promise<void> {
  const registration = await records.hold(enterpriseRegistration, id);
  // A missing registration and one that isn't approved get the same answer.
  if (!registration?.is_active) throw notValid('registration_id');
  // Keeps it to one enterprise: a second call for the same id finds made_enterprise set and ends
  // in 409, with the first reference unchanged.
  if (registration.made_enterprise)
    throw new Refusal(409, 'This registration has its enterprise already', { text: 'ENTERPRISES.MADE_ALREADY' });
  await records.update(enterpriseRegistration, id, { made_enterprise });
}

export default [
  collection(enterpriseRegistration, {
    scope: 'platform',
    access: { write: 'nobody' },
    actions: { Apply: apply },
  }),
  supplement(enterpriseRegistration, async ({ made_enterprise: made }, { records }) => {
    // Without an enterprise the flag is left out altogether, which differs from false.
    if (!made) return {};
    const administrator = await records.first(userProfile, {
      all: [
        { path: 'enterprise.enterprise_id', is: made.enterprise_id },
        { path: 'user_role.lookup_name', is: 'ENTERPRISE_ADMIN' },
      ],
    });
    // Worked out when the registration is read and not stored, so it turns false by itself as soon
    // as the enterprise has a profile with the administrator role.
    return { awaits_administrator: !administrator };
  }),
  page('ENTERPRISE_REGISTRATION_APPROVALS', {
    names: { en: 'Enterprise registrations', hd: 'संस्था पंजीकरण', sp: 'Inscripciones de entidades', te: 'సంస్థల నమోదులు' },
    application: 'CORE_FEATURES_MANAGER',
    route: '/enterprises/registrations',
    tables: ['enterpriseregistrations'],
    searchFields: ['enterprise_name', 'short_name', 'address.email', 'createdAt'],
    access: { platform: ['VIEW', 'APPROVE'] },
    places: [{ menu: 'ADMIN', icon: 'clipboard-check', order: 340 }],
  }),
];
