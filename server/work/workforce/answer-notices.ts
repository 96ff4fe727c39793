import { LANGUAGES } from '../../../domain/admin/config/languages.ts';
import type { PageKind } from '../../../domain/constants/pages.ts';
import { dayText } from '../../../domain/dates/day-text.ts';
import { dayOf, type TimeRecord } from '../../../domain/work/workforce/time-record.ts';
import { workResource } from '../../../domain/work/workforce/work-resource.ts';
import type { Work } from '../../engine/work.ts';
import { notify } from '../../notifications/index.ts';

const TEXTS = {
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
interface Answered {
  readonly record: TimeRecord & { readonly _id: number };
  readonly page: PageKind;
  readonly day: string;
  readonly name: string;
  readonly route: string;
}

/** Tells an employee what somebody else has decided about their time. A later answer takes the place of an earlier one. */
export async function tellOfAnswer(work: Work, text: keyof typeof TEXTS, answered: Answered): Promise<void> {
  const { record, page, day, name, route } = answered;
  const employee = await work.records.get(workResource, record.work_resource.work_resource_id);
  if (!employee) return;
  const [en = '', hd = '', sp = '', te = ''] = TEXTS[text].map((one, i) =>
    one.replace('{day}', dayText(dayOf(day), LANGUAGES[i]!.language_code)),
  );
  await notify(work, {
    to: [employee.user_profile.user_profile_id],
    enterprise: record.enterprise,
    about: { page, id: record._id, name },
    type: 'UPDATE',
    text: { en, hd, sp, te },
    route,
    once: `answer:${page}:${record._id}`,
  });
}
