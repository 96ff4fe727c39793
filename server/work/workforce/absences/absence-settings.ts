import { number } from '../../../../domain/records/fields.ts';
import { isDeepStrictEqual } from 'node:util';
import { dayIn } from '../../../../domain/dates/utc-offset.ts';
import {
  type AbsenceSettingLine,
  weekDayOf,
  type WorkAbsenceSetting,
  workAbsenceSetting,
} from '../../../../domain/work/workforce/absences/absence-setting.ts';
import { dayOf, midnightOf, snapshotOf } from '../../../../domain/work/workforce/time-record.ts';
import { duplicate } from '../../../engine/http/refusal.ts';
import { checkRight } from '../../../engine/records/access.ts';
import { collection, action } from '../../../engine/records/collection.ts';
import type { AfterWrite } from '../../../engine/records/hooks.ts';
import { whereCallerCan } from '../../../engine/records/where-caller.ts';
import { enterpriseIdOf } from '../../../engine/records/records.ts';
import type { Work } from '../../../engine/work.ts';
import { inEnterprise } from '../standing.ts';
import { employeeNamed } from '../time-records.ts';
import { allowancesOf, isPersonal } from './allowances.ts';

function stamped(lines: readonly AbsenceSettingLine[], stored: readonly AbsenceSettingLine[], work: Work) {
  if (new Set(lines.map(({ date }) => dayOf(date))).size < lines.length) throw duplicate();
  const entered = (line?: AbsenceSettingLine) => line && [dayOf(line.date), line.description || '', line.is_enabled];
  return lines.map((line): AbsenceSettingLine => {
    const old = stored.find(({ _id }) => _id === line._id);
    if (old && isDeepStrictEqual(entered(old), entered(line))) return old;
    return {
      ...line,
      date: midnightOf(line.date),
      day: weekDayOf(line.date),
      enabledStatus: line.is_enabled ? 'Yes' : 'No',
      last_updated_by: work.caller.profileId,
      last_updatedAt: work.now.toISOString(),
    };
  });
}

const INHERITED = ['maximum_permitted', 'calculation_basis', 'is_enabled', 'listing'] as const;
const NOTHING_GRANTED = { maximum_permitted: 0, calculation_basis: null, is_enabled: true, listing: [] };

/** People's allowances follow their business entity's setting, except in values that were changed for them alone. */
async function passOn({ record: setting, work, before }: AfterWrite<WorkAbsenceSetting>): Promise<void> {
  if (setting.work_resource) return;
  const personal = await work.records.find(workAbsenceSetting, {
    all: [
      inEnterprise(enterpriseIdOf(setting)),
      isPersonal,
      { path: 'business_entity_name.lookup_id', is: setting.business_entity_name.lookup_id },
      { path: 'applicable_year', is: setting.applicable_year },
      { path: 'absence_type.lookup_id', is: setting.absence_type.lookup_id },
    ],
  });
  const same = (a: unknown, b: unknown) => isDeepStrictEqual(a ?? null, b ?? null);
  const old = before ?? NOTHING_GRANTED;
  for (const one of personal) {
    const following = INHERITED.filter((name) => same(one[name], old[name]) && !same(one[name], setting[name]));
    const changes = Object.fromEntries(following.map((name) => [name, setting[name]]));
    if (following.length) await work.records.update(workAbsenceSetting, one._id, changes);
  }
}

const absenceSettings = collection(workAbsenceSetting, {
  sort: 'applicable_year$-1',
  // How long somebody was ill stands in their allowances, which have a page of their own below the employee.
  async visible({ work }) {
    const pages = ['WORK_RESOURCES', 'WORK_RESOURCE_ABSENCE_SETTINGS'] as const;
    const all = await Promise.all(pages.map((page) => whereCallerCan(work, page, 'VIEW')));
    return { any: [{ not: isPersonal }, { all }] };
  },
  defaults: () => ({ listing: [] }),
  filters: { level: ({ value: level }) => (level === 'enterprise' ? { not: isPersonal } : isPersonal) },
  beforeWrite({ draft, work, before }) {
    if ((before ?? draft).work_resource) draft.used = draft.used || ('used' in draft || !before ? 0 : before.used);
    else delete draft.used;
    if ('listing' in draft) draft.listing = stamped(draft.listing || [], before?.listing ?? [], work);
  },
  afterWrite: passOn,
  actions: {
    /** Stores this year's allowances of a person, so that they can be listed and changed. */
    derive: action({
      right: 'VIEW',
      takes: { work_resource_id: number({ required: true }) },
      async run({ work, values }) {
        const employee = await employeeNamed(work, values.work_resource_id, 'hold');
        await checkRight(work.server.collection(workAbsenceSetting.path)!, work, 'VIEW', enterpriseIdOf(employee));
        const year = parseInt(dayIn(work.now, work.caller.utcOffset));
        const allowances = await allowancesOf(work, enterpriseIdOf(employee), snapshotOf(employee), year);
        const missing = allowances.filter(({ _id }) => _id === undefined);
        for (const allowance of missing) await work.records.insert(workAbsenceSetting, allowance);
        return { added: missing.length };
      },
    }),
  },
});

export default absenceSettings;
