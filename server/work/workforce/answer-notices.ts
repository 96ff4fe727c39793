import { LANGUAGES } from '../../../domain/admin/config/languages.ts';
import { userProfile } from '../../../domain/admin/users/user-profile.ts';
import type { PageKind } from '../../../domain/constants/pages.ts';
import { dayText } from '../../../domain/dates/day-text.ts';
import type { ApprovalRoleKey } from '../../../domain/work/workforce/approval-settings.ts';
import { workAbsence } from '../../../domain/work/workforce/absences/work-absence.ts';
import { isEmployed } from '../../../domain/work/workforce/employment-rules.ts';
import { approverKeyOf } from '../../../domain/work/workforce/standing.ts';
import { dayOf, type TimeRecord } from '../../../domain/work/workforce/time-record.ts';
import { workResource } from '../../../domain/work/workforce/work-resource.ts';
import { isSame } from '../../engine/records/is-same.ts';
import { enterpriseIdOf } from '../../engine/records/records.ts';
import type { Work } from '../../engine/work.ts';
import { isAbout, notify, opens, readersOf, withdraw, type Notice } from '../../notifications/index.ts';
import { approvalSettingsOf } from './approval-settings.ts';

const TEXTS = {
  absenceSUBMITTED: [
    'The absence of {name} from {day} awaits your answer',
    '{day} से {name} की अनुपस्थिति आपके उत्तर की प्रतीक्षा में है',
    'La ausencia de {name} desde el {day} espera tu respuesta',
    '{day} నుండి {name} గైర్హాజరు మీ సమాధానం కోసం వేచి ఉంది',
  ],
  absenceAPPROVED: [
    'Your absence from {day} was approved',
    '{day} से आपकी अनुपस्थिति मंज़ूर हुई',
    'Tu ausencia desde el {day} se ha aprobado',
    '{day} నుండి మీ గైర్హాజరు ఆమోదించబడింది',
  ],
  absenceREJECTED: [
    'Your absence from {day} was rejected',
    '{day} से आपकी अनुपस्थिति अस्वीकार हुई',
    'Tu ausencia desde el {day} se ha rechazado',
    '{day} నుండి మీ గైర్హాజరు తిరస్కరించబడింది',
  ],
  hoursREJECTED: [
    'Your hours of {day} on {name} were rejected',
    '{name} पर {day} के आपके घंटे अस्वीकार हुए',
    'Tus horas del {day} en {name} se han rechazado',
    '{name}లో {day} నాటి మీ గంటలు తిరస్కరించబడ్డాయి',
  ],
} as const;

/** The record, the day that it is about and what it is called. */
interface Told {
  readonly record: TimeRecord;
  readonly page: PageKind;
  readonly id: number;
  readonly day: string;
  readonly name: string;
  readonly route: string;
}

const keyOf = (page: PageKind, id: number) => `answer:${page}:${id}`;

/** Takes back what was told about the record, to whoever was told. */
export const outdate = (work: Work, page: PageKind, id: number): Promise<void> =>
  withdraw(work, { page, id, once: keyOf(page, id) });

async function tell(work: Work, type: Notice['type'], text: keyof typeof TEXTS, to: number, told: Told) {
  const { record, page, id, day, name, route } = told;
  await outdate(work, page, id);
  const person = await work.records.get(workResource, to);
  if (!person) return;
  const [en = '', hd = '', sp = '', te = ''] = TEXTS[text].map((one, i) =>
    one.replace('{day}', dayText(dayOf(day), LANGUAGES[i]!.language_code)),
  );
  await notify(work, {
    to: [person.user_profile.user_profile_id],
    enterprise: record.enterprise,
    about: { page, id, name },
    type,
    text: { en, hd, sp, te },
    route,
    once: keyOf(page, id),
  });
}

/** Tells an employee what somebody else has decided about their time. */
export const tellOfAnswer = (
  work: Work,
  text: 'absenceAPPROVED' | 'absenceREJECTED' | 'hoursREJECTED',
  told: Told,
): Promise<void> => tell(work, 'UPDATE', text, told.record.work_resource.work_resource_id, told);

const PAGES = { 'W-Absence': 'WORK_ABSENCES', 'W-Effort Logs': 'WORK_EFFORT_LOGS' } as const;

/**
 * Who is asked to answer the employee's time records: the supervisor, or else the head, or else an approver of the business
 * entity. Those who may not approve, or have left, are passed over.
 */
export async function lineManagers(work: Work, enterpriseId: number, page: keyof typeof PAGES) {
  const { rows, approvers } = await approvalSettingsOf(work, enterpriseId);
  const matrix = rows.find(({ page_name }) => page_name === page);
  const approves = (key: ApprovalRoleKey | undefined) => !!key && !!matrix?.[key]?.create_edit_approve;
  const known = new Map<number, Promise<boolean>>();
  const isThere = async (id: number) => {
    const resource = await work.records.get(workResource, id);
    const profile = resource && (await work.records.get(userProfile, resource.user_profile.user_profile_id));
    return !!profile && isEmployed(resource!, work.now) && opens(work, PAGES[page], profile);
  };
  return async (record: TimeRecord): Promise<number | undefined> => {
    const entity = record.business_entity_name?.lookup_id;
    const ids = [
      approves('supervisor') && record.supervisor?.work_resource_id,
      approves('buhead') && record.department_head?.work_resource_id,
      ...approvers
        .filter((one) => one.is_enabled && one.business_entity_name.lookup_id === entity)
        .map(({ id, role }) => approves(approverKeyOf(role.lookup_name)) && id),
    ];
    for (const id of ids) {
      if (!id || id === record.work_resource.work_resource_id) continue;
      if (!known.has(id)) known.set(id, isThere(id));
      if (await known.get(id)) return id;
    }
    return undefined;
  };
}

type Absence = Omit<Told, 'name'>;

async function tellManager(work: Work, to: number, told: Absence): Promise<void> {
  await tell(work, 'REQUEST', 'absenceSUBMITTED', to, { ...told, name: told.record.work_resource.work_resource_name });
  const { work_resource_name: approver } = (await work.records.get(workResource, to))!;
  await work.records.updateQuietly(workAbsence, told.id, { approver });
}

/** Tells the employee's line manager that an absence waits for an answer. */
export async function tellOfAbsence(work: Work, told: Absence): Promise<void> {
  const managerOf = await lineManagers(work, enterpriseIdOf(told.record), 'W-Absence');
  const to = await managerOf(told.record);
  if (to) await tellManager(work, to, told);
}

/** Absences that wait for an answer are told to who is asked for it now, and no longer to who was. */
export async function followAbsences(work: Work, enterpriseId: number, open: readonly Absence[]): Promise<void> {
  const managerOf = await lineManagers(work, enterpriseId, 'W-Absence');
  for (const told of open) {
    const { page, id, record } = told;
    const to = await managerOf(record);
    const manager = to && (await work.records.get(workResource, to));
    const now = manager ? [manager.user_profile.user_profile_id] : [];
    if (isSame(await readersOf(work, isAbout({ page, id, once: keyOf(page, id) })), now)) continue;
    if (to) await tellManager(work, to, told);
    else await outdate(work, page, id);
  }
}
