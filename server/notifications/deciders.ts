import { grants } from '../../domain/admin/users/page-rights.ts';
import { roleRightsByPage } from '../../domain/admin/users/role-rights.ts';
import { userProfile, type UserProfile } from '../../domain/admin/users/user-profile.ts';
import type { PageKind } from '../../domain/constants/pages.ts';
import { pageSettingFieldsEnum, type RightsField } from '../../domain/constants/rights.ts';
import type { AnyCore } from '../../domain/records/record-core.ts';
import { mayTake } from '../../domain/records/workflow.ts';
import { oncePerWork } from '../engine/once-per-work.ts';
import { forRules } from '../engine/records/action-rules.ts';
import { enterpriseIdOf, type Stored } from '../engine/records/records.ts';
import { isActive } from '../engine/session/sessions.ts';
import type { Work } from '../engine/work.ts';

type Person = Stored<UserProfile>;

/** What a person may do on a page of an enterprise; nothing unless they can open it. */
async function rightsOn(work: Work, page: PageKind, enterpriseId: number, { user_role, user_types = [] }: Person) {
  const types = user_types.map((type) => Number(type.user_type_id));
  const rights = await work.server.rights.ofRole(enterpriseId, user_role.lookup_name, types);
  const has = (right: RightsField) => grants(rights, page, pageSettingFieldsEnum[right]);
  return rights[page]?.enabled && has('VIEW') ? has : undefined;
}

/** Whether the person can open the page in their enterprise, and has this right there. */
export const opens = async (work: Work, page: PageKind, person: Person, right: RightsField = 'VIEW') =>
  isActive(person) && !!(await rightsOn(work, page, enterpriseIdOf(person), person))?.(right);

const known = oncePerWork<readonly Person[]>();

/** The people of an enterprise who can open the page. Rights are stored for roles and their user types, so few are read. */
const openersOf = (work: Work, page: PageKind, enterpriseId: number) =>
  known(work, `${page}/${enterpriseId}`, async () => {
    // Of a shared record, an enterprise's own settings lie inside it. Each person is asked about below.
    const holders = await work.tx.query<{ role: string; type: string | null }>(
      `select distinct data #>> '{user_role,lookup_name}' as role, data ->> 'user_type_id' as type
       from records, unnest(array['$', '$.enterprises[*]']) as place
       where collection = '${roleRightsByPage.path}' and enterprise_id = any($1::bigint[]) and jsonb_path_exists(
         data, (place || '.role_rights[*] ? (@.page_name == $page && @.is_enabled == true)')::jsonpath,
         jsonb_build_object('page', $2::text))`,
      [[0, enterpriseId], page],
    );
    const any = holders.map(({ role, type }) => ({
      all: [
        { path: 'user_role.lookup_name', is: role },
        ...(type ? [{ path: 'user_types.user_type_id', is: type }] : []),
      ],
    }));
    const there = { path: 'enterprise.enterprise_id', is: enterpriseId };
    const people = await work.records.find(userProfile, { all: [there, { any }] });
    const openers: Person[] = [];
    for (const person of people) if (await opens(work, page, person)) openers.push(person);
    return openers;
  });

/** The people of an enterprise who can open the page and have this right on it. */
export async function holdersOf(work: Work, page: PageKind, right: RightsField, enterpriseId: number) {
  const holders: Person[] = [];
  for (const person of await openersOf(work, page, enterpriseId))
    if ((await rightsOn(work, page, enterpriseId, person))?.(right)) holders.push(person);
  return holders;
}

/** Those of the people, or of the record's enterprise, who may take it on from its present state by the rights of its page. */
export async function decidersOn(
  work: Work,
  core: AnyCore,
  record: object,
  among?: readonly Person[],
): Promise<Person[]> {
  const [enterpriseId, page] = [enterpriseIdOf(record), core.page!];
  const seen = await forRules(core, record, work);
  const deciders: Person[] = [];
  for (const person of among ?? (await openersOf(work, page, enterpriseId))) {
    const can = isActive(person) && (await rightsOn(work, page, enterpriseId, person));
    const actor = { me: person._id, role: person.user_role.lookup_name, enterpriseId, now: work.now };
    if (can && [...core.workflow!.transitions.keys()].some((name) => mayTake(core, name, seen, { ...actor, can })))
      deciders.push(person);
  }
  return deciders;
}
