import { administers } from '../../../../domain/admin/users/administrators.ts';
import { mayManage } from '../../../../domain/admin/users/managing-people.ts';
import type { UserProfile } from '../../../../domain/admin/users/user-profile.ts';
import { fullName } from '../../../../domain/records/person.ts';
import type { NamedPerson, StoredRecord } from '../../../../domain/records/references.ts';
import { enterpriseIdOf } from '../../../engine/records/records.ts';
import { accountIdOf } from '../../../engine/session/sessions.ts';
import type { Work } from '../../../engine/work.ts';
import { holdersOf, notify, type Notice } from '../../../notifications/index.ts';

const A_POST = {
  en: 'A post by {name} was reported',
  hd: '{name} की एक पोस्ट की रिपोर्ट की गई है',
  sp: 'Se ha denunciado una publicación de {name}',
  te: '{name} పోస్ట్‌పై రిపోర్ట్ వచ్చింది',
};
const A_PERSON = {
  en: '{name} was reported',
  hd: '{name} की रिपोर्ट की गई है',
  sp: 'Se ha denunciado a {name}',
  te: '{name}పై రిపోర్ట్ వచ్చింది',
};

const PLATFORM = 0;

async function tell(
  work: Work,
  page: 'FLAGGED_POSTS' | 'FLAGGED_USERS',
  { _id: id }: StoredRecord,
  to: readonly number[],
  reported: Pick<NamedPerson, 'f_name' | 'l_name'>,
  text: Notice['text'],
): Promise<void> {
  const area = page === 'FLAGGED_POSTS' ? 'flaggedposts' : 'flaggedusers';
  await notify(work, {
    to,
    about: { page, id, name: fullName(reported) },
    type: 'REQUEST',
    text,
    route: `/${area}/${area}/${id}/view`,
    once: `report:${id}`,
  });
}

/** Nobody judges their own posts. */
export async function tellOfPostReport(work: Work, report: StoredRecord, owner: NamedPerson): Promise<void> {
  const moderators = await holdersOf(work, 'FLAGGED_POSTS', 'EDIT', enterpriseIdOf(report));
  const ids = moderators.map(({ _id }) => _id).filter((id) => id !== owner.user_profile_id);
  await tell(work, 'FLAGGED_POSTS', report, ids, owner, A_POST);
}

/** Those who may switch the person off. Administrators answer to the platform, where they may have a profile, too. */
export async function tellOfUserReport(work: Work, report: StoredRecord, reported: UserProfile): Promise<void> {
  const { lookup_name: role } = reported.user_role;
  const answeredIn = administers(role) ? PLATFORM : enterpriseIdOf(report);
  const moderators = await holdersOf(work, 'FLAGGED_USERS', 'EDIT', answeredIn);
  const others = moderators.filter((one) => accountIdOf(one) !== accountIdOf(reported));
  const above = others.filter((one) => mayManage(one.user_role.lookup_name, role));
  const ids = above.map(({ _id }) => _id);
  await tell(work, 'FLAGGED_USERS', report, ids, reported, A_PERSON);
}
