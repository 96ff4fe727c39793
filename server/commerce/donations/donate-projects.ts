import { configOption } from '../../../domain/admin/config/config-option.ts';
import { firstGeneralSettings, type GeneralSettings } from '../../../domain/admin/config/general-settings.ts';
import { userAccount } from '../../../domain/admin/users/user-account.ts';
import { userProfile } from '../../../domain/admin/users/user-profile.ts';
import {
  donateProject,
  isActiveProject,
  mayAppoint,
  membersOf,
  TOO_MANY_COORDINATORS,
  type DonateProject,
} from '../../../domain/commerce/donations/donate-project.ts';
import { countedAmount, donation } from '../../../domain/commerce/donations/donation.ts';
import { configOptionNamesEnum } from '../../../domain/constants/config-options.ts';
import { sumOf } from '../../../domain/records/amounts.ts';
import { fullName } from '../../../domain/records/person.ts';
import { inUse, notAllowed, notValid, ruleBroken } from '../../engine/http/refusal.ts';
import { actorOf } from '../../engine/records/actor.ts';
import { collection } from '../../engine/records/collection.ts';
import type { Condition } from '../../engine/records/conditions.ts';
import type { BeforeWrite } from '../../engine/records/hooks.ts';
import { supplement } from '../../engine/records/supplement.ts';
import { accountIdOf, personOf } from '../../engine/session/sessions.ts';
import type { Work } from '../../engine/work.ts';
import { candidateOptions, candidatesIn, groupOptions } from './candidates.ts';
import { donationPayments, ofProject } from './donation-orders.ts';
import { tellOfProject } from './project-notices.ts';

const organizedBy = (is: number): Condition => ({ path: 'organizer.user_profile_id', is });
const coordinatedBy = (is: number): Condition => ({ path: 'coordinators.user_profile_id', is });
const memberIds = (project: DonateProject) => membersOf(project).map(({ user_profile_id }) => user_profile_id);

async function mostCoordinators({ records }: Work, enterpriseId: number): Promise<number> {
  const option = await records.first(configOption, {
    all: [
      { path: 'enterprise.enterprise_id', is: enterpriseId },
      { path: 'configoption_name', is: configOptionNamesEnum.GENERAL_SETTINGS },
    ],
  });
  const settings = (option?.configoption_json as Partial<GeneralSettings> | undefined)?.generalConfigOptions;
  return Number(settings?.projectsCoordinator ?? firstGeneralSettings.generalConfigOptions.projectsCoordinator);
}

/** Only those who join are checked: a lowered limit or somebody who has left a group does not block other changes. */
async function checkMembers(project: DonateProject, work: Work, before?: DonateProject): Promise<void> {
  const ids = memberIds(project);
  if (new Set(ids).size < ids.length) throw notValid('coordinators');
  const joining = ids.filter((id) => !before || !memberIds(before).includes(id));
  if (!joining.length) return;
  const most = await mostCoordinators(work, project.enterprise.enterprise_id);
  if (ids.length - 1 > most) throw ruleBroken(TOO_MANY_COORDINATORS, 'Too many coordinators', most);
  const groupIds = project.groups.map(({ group_id }) => group_id);
  if ((await candidatesIn(work, groupIds, { path: '_id', is: joining })).length < joining.length)
    throw notValid(joining.includes(project.organizer.user_profile_id) ? 'organizer' : 'coordinators');
}

async function beforeWrite({ draft, work, before }: BeforeWrite<DonateProject>): Promise<void> {
  const project = { ...before, ...draft } as DonateProject;
  if (!before) {
    if (!mayAppoint(project.organizer.user_profile_id, await actorOf(work, donateProject, project))) throw notAllowed();
  }
  // Records without this have been announced when they were made.
  draft.is_announced = (!!before && before.is_announced !== false) || isActiveProject(project);
  await checkMembers(project, work, before);
}

async function membersAndAmounts(project: DonateProject, { records }: Work) {
  const ids = memberIds(project);
  const profiles = await records.find(userProfile, { path: '_id', is: ids });
  const accounts = await records.find(userAccount, { path: '_id', is: profiles.map(accountIdOf) });
  const given = (more: Condition) => records.find(donation, { all: [ofProject(project._id), more] });
  const byMembers = await given({ path: 'user_profile.user_profile_id', is: ids });
  const byCurrency = Map.groupBy(await given({ path: 'is_other_currency', is: true }), (one) => one.currency_code);
  return {
    projectmembers: profiles
      .sort((a, b) => ids.indexOf(a._id) - ids.indexOf(b._id))
      .map((profile) => ({
        _id: profile._id,
        user_profile: personOf(
          profile,
          accounts.find(({ _id }) => _id === accountIdOf(profile)),
        ),
        member_name: fullName(profile),
        is_coordinator: profile._id !== project.organizer.user_profile_id,
        donation_amount: sumOf(
          byMembers.filter(({ user_profile }) => user_profile.user_profile_id === profile._id).map(countedAmount),
        ),
      })),
    other_amounts: [...byCurrency].map(([currency, donations]) => ({
      currency,
      amount: sumOf(donations.map((one) => one.payment_gateway_details.TXNAMOUNT)),
    })),
  };
}

export default [
  collection(donateProject, {
    deep: ['address', 'bank_details'],
    attributes: [{ changed: 'projectAttributes', added: 'newProjectAttributes' }],
    follows: [donation],
    sort: 'start_date$-1',
    pick: { where: { 'donate_project_status.lookup_name': 'ACTIVE' }, fields: ['donate_project_name'] },
    filters: {
      myProfile({ value: whose, work: { caller } }) {
        const id = Number(whose) || caller.profileId;
        return { any: [organizedBy(id), coordinatedBy(id)] };
      },
    },
    reads: {
      groups: { right: 'CREATE', run: ({ work, query }) => groupOptions(work, query) },
      coordinators: { openTo: 'members', run: ({ work, query }) => candidateOptions(work, query) },
    },
    beforeWrite,
    afterWrite: tellOfProject,
    async beforeRemove({ record: { _id }, work }) {
      if (await donationPayments.isAwaited(work, _id))
        throw inUse('A payment may still arrive', 'DONATE_PROJECTS.PAYMENT_AWAITED');
    },
  }),
  supplement(donateProject, membersAndAmounts),
  supplement(userProfile, async ({ _id, enterprise }, { records }) => {
    const { total: _, ...counts } = await records.count(
      donateProject,
      { path: 'enterprise.enterprise_id', is: enterprise.enterprise_id },
      { count_projects_created: organizedBy(_id), coordinatedprojects: coordinatedBy(_id) },
    );
    return counts;
  }),
];
