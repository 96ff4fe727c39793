import {
  donateProject,
  isActiveProject,
  membersOf,
  type DonateProject,
} from '../../../domain/commerce/donations/donate-project.ts';
import type { Donation } from '../../../domain/commerce/donations/donation.ts';
import { fullName } from '../../../domain/records/person.ts';
import type { AfterWrite } from '../../engine/records/hooks.ts';
import type { Work } from '../../engine/work.ts';
import { notify, withdraw, type Notice } from '../../notifications/index.ts';
import { activeMemberIds } from '../../social/index.ts';

const NEW = {
  en: '{actor} is collecting for {name}',
  hd: '{actor} {name} के लिए दान जुटा रहे हैं',
  sp: '{actor} recauda fondos para {name}',
  te: '{actor} {name} కోసం విరాళాలు సేకరిస్తున్నారు',
};
const APPOINTED = {
  en: '{actor} made you responsible for {name}',
  hd: '{actor} ने आपको {name} की ज़िम्मेदारी दी',
  sp: '{actor} te ha puesto a cargo de {name}',
  te: '{actor} మీకు {name} బాధ్యత అప్పగించారు',
};
const ARRIVED = {
  en: 'Your donation to {name} has arrived. Thank you!',
  hd: '{name} के लिए आपका दान मिल गया है। धन्यवाद!',
  sp: 'Tu donación para {name} ha llegado. ¡Gracias!',
  te: '{name} కోసం మీరు ఇచ్చిన విరాళం అందింది. ధన్యవాదాలు!',
};

const about = ({ _id, enterprise, donate_project_name }: DonateProject) => ({
  enterprise,
  about: { page: 'DONATE_PROJECTS', id: _id, name: donate_project_name } as const,
});
const leadersOf = (project?: DonateProject) =>
  project ? membersOf(project).map(({ user_profile_id }) => user_profile_id) : [];

/** Those who are new among its leaders hear so, and once it collects for the first time also the people of its groups. */
export async function tellOfProject({ record: project, work, before }: AfterWrite<DonateProject>): Promise<void> {
  const leaders = leadersOf(project);
  const earlier = leadersOf(before);
  const once = `leader:${project._id}`;
  const gone = earlier.filter((id) => !leaders.includes(id));
  if (gone.length) await withdraw(work, { page: 'DONATE_PROJECTS', id: project._id, once, to: gone });
  const to = leaders.filter((id) => !earlier.includes(id));
  await notify(work, { ...about(project), to, type: 'UPDATE', text: APPOINTED, once });
  if (!isActiveProject(project) || (before && before.is_announced !== false)) return;
  const groupIds = project.groups.map(({ group_id }) => group_id);
  const members = (await activeMemberIds(work, groupIds)).filter((id) => !leaders.includes(id));
  await notify(work, { ...about(project), to: members, openersOf: 'DONATE_PROJECTS', type: 'ANNOUNCEMENT', text: NEW });
}

/** Tells a project's leaders of a donation, and the donor if it was paid online. */
export async function tellOfDonation(work: Work, projectId: number, donor: Donation['user_profile']): Promise<void> {
  const project = await work.records.get(donateProject, projectId);
  if (!project) return;
  const tell = (to: number[], text: Notice['text'], openersOf?: 'DONATE_PROJECTS') =>
    notify(work, { ...about(project), to, openersOf, type: 'PAYMENT', text });
  const name = fullName(donor);
  await tell(
    leadersOf(project).filter((id) => id !== donor.user_profile_id),
    {
      en: `${name} has donated to {name}`,
      hd: `${name} ने {name} के लिए दान दिया`,
      sp: `${name} ha donado para {name}`,
      te: `${name} {name} కోసం విరాళం ఇచ్చారు`,
    },
    'DONATE_PROJECTS',
  );
  await tell([donor.user_profile_id], ARRIVED);
}
