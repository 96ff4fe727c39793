import { LANGUAGES } from '../../../../domain/admin/config/languages.ts';
import { dayText } from '../../../../domain/dates/day-text.ts';
import {
  askedToApprove,
  CLOSED,
  countedStatuses,
  type PayRun,
  type RunKind,
  type RunRow,
} from '../../../../domain/work/workforce/pay/pay-run.ts';
import { dayOf } from '../../../../domain/work/workforce/time-record.ts';
import { lookupNames } from '../../../engine/records/lookup-names.ts';
import type { Work } from '../../../engine/work.ts';
import { holdersOf, isAbout, notify, readersOf, withdraw } from '../../../notifications/index.ts';
import { approvalSettingsNow } from '../approval-settings.ts';
import { entityOf } from './run-records.ts';

/** By the collection, with the address of the page on which a run is approved. Phones show the first words. */
const KINDS: Readonly<Record<string, { readonly texts: readonly string[]; routeOf(id: number): string }>> = {
  workattendances: {
    texts: [
      'Your approval is needed: attendance of {entity}, {start} – {end}',
      'आपकी मंज़ूरी चाहिए: {entity} की उपस्थिति, {start} – {end}',
      'Falta tu aprobación: asistencia de {entity}, {start} – {end}',
      'మీ ఆమోదం కావాలి: {entity} హాజరు, {start} – {end}',
    ],
    routeOf: (id) => `/workresourcetransactions/workattendance/${id}/workattendances-approval/APPROVAL`,
  },
  workpayrolls: {
    texts: [
      'Your approval is needed: payroll of {entity}, {start} – {end}',
      'आपकी मंज़ूरी चाहिए: {entity} का पेरोल, {start} – {end}',
      'Falta tu aprobación: nómina de {entity}, {start} – {end}',
      'మీ ఆమోదం కావాలి: {entity} పేరోల్, {start} – {end}',
    ],
    routeOf: (id) => `/workresourcetransactions/workpayrolls/${id}/workpayroll-approval/APPROVAL`,
  },
};

/** A run waits for those who have the next step to take, and no longer for those who have taken theirs. */
export async function tellApprovers<Run extends PayRun, Row extends RunRow>(
  kind: RunKind<Run, Row>,
  run: Run,
  work: Work,
): Promise<void> {
  const { core, chain } = kind;
  const { _id: id, enterprise, start_date, end_date } = run;
  const about = { page: core.page!, id, once: `approval:${core.path}:${id}` };
  const entity = entityOf(kind, run);
  const settings = await approvalSettingsNow(work, enterprise.enterprise_id);
  const asked = run.status === CLOSED ? [] : askedToApprove(chain, settings, countedStatuses(run), entity.lookup_id);
  const approvers = asked.length ? await holdersOf(work, core.page!, 'APPROVE', enterprise.enterprise_id) : [];
  const to = approvers.map(({ _id }) => _id).filter((one) => asked.includes(one));
  const aware = await readersOf(work, isAbout(about));
  const gone = aware.filter((one) => !to.includes(one));
  if (gone.length) await withdraw(work, { ...about, to: gone });
  const added = to.filter((one) => !aware.includes(one));
  if (!added.length) return;
  const { texts, routeOf } = KINDS[core.path]!;
  const filled = texts.map(async (text, i) => {
    const language = LANGUAGES[i]!.language_code;
    const [start, end] = [start_date, end_date].map((day) => dayText(dayOf(day), language));
    const name = (await lookupNames([entity], enterprise, language, work))(entity);
    return text.replace('{entity}', name).replace('{start}', start!).replace('{end}', end!);
  });
  const [en = '', hd = '', sp = '', te = ''] = await Promise.all(filled);
  await notify(work, {
    to: added,
    enterprise,
    about: { page: core.page!, id, name: String(run[core.display as keyof Run]) },
    type: 'REQUEST',
    text: { en, hd, sp, te },
    route: routeOf(id),
    once: about.once,
  });
}
