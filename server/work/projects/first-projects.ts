import { workClient } from '../../../domain/crm/clients/work-client.ts';
import { referenceTo } from '../../../domain/records/reference-values.ts';
import { NO_FIGURES } from '../../../domain/work/projects/work-figures.ts';
import { itemCores, itemField, type ItemWord } from '../../../domain/work/projects/work-item.ts';
import {
  clientRef,
  FINISHED,
  projectRef,
  type ProjectStatusEntry,
  withStatus,
  workProject,
  type WorkProject,
} from '../../../domain/work/projects/work-project.ts';
import { payProfile } from '../../../domain/work/workforce/pay-profile.ts';
import { currentProfile, refOf, workResource } from '../../../domain/work/workforce/work-resource.ts';
import { seed } from '../../engine/seeds/seed.ts';
import { PROJECTS, type SampleItem } from './sample-work.ts';

/** Hours are added by the effort logs. */
const figuresOf = ({ done, hours }: Pick<SampleItem, 'done' | 'hours'>, rate: number) => ({
  budgeted_hours: hours,
  budgeted_amount: hours * rate,
  percentage_completed: done,
});

export default seed('work projects', 34, async ({ add, enterprise, lookup, daysFromNow, work: { records } }) => {
  const [clients, resources, profiles] = [
    await records.find(workClient),
    await records.find(workResource),
    await records.find(payProfile),
  ];
  const resourceOf = (of: number, name: string) =>
    resources.find((one) => one.enterprise.enterprise_id === of && one.work_resource_name === name)!;
  const day = (days: number | undefined, hour = 0) => (days === undefined ? null : daysFromNow(days, hour));
  const onTrack = (WORK: string, atRisk?: true) => lookup(`${WORK}_ONTRACK_STATUSES`, atRisk ? 'AT_RISK' : 'ON_TRACK');
  const classified = (word: string, WORK: string, [type, category, priority, severity]: SampleItem['classes']) => ({
    [`${word}_type`]: lookup(`${WORK}_TYPES`, type),
    [`${word}_category`]: lookup(`${WORK}_CATEGORIES`, category),
    [`${word}_priority`]: lookup(`${WORK}_PRIORITIES`, priority),
    [`${word}_severity`]: lookup(`${WORK}_SEVERITIES`, severity),
  });

  function addItem(word: ItemWord, sample: SampleItem, project: WorkProject, rate: number) {
    const WORK = `WORK_${word.toUpperCase()}`;
    const [from, to] = sample.planned;
    return add(itemCores[word], {
      ...NO_FIGURES,
      ...classified(word, WORK, sample.classes),
      [itemField(word, 'number')]: sample.number,
      [itemField(word, 'name')]: `${project.project_short_name}: ${sample.short}`,
      [itemField(word, 'short_name')]: sample.short,
      [itemField(word, 'description')]: sample.about,
      [itemField(word, 'status')]: lookup(`${WORK}_STATUSES`, sample.status),
      [itemField(word, 'on_track_status')]: onTrack(WORK, sample.atRisk),
      enterprise: project.enterprise,
      project: referenceTo(projectRef(), project),
      client: project.client,
      department: project.department,
      currency: project.currency,
      ...figuresOf(sample, rate),
      target_start_date: day(from, 7),
      target_delivery_date: day(to, 15),
      actual_start_date: sample.done ? day(from, 7) : null,
      actual_delivery_date: FINISHED.includes(sample.status) ? day(to, 13) : null,
      resource_assignments: sample.people.map(([name, share, until], place) => {
        const resource = resourceOf(project.enterprise.enterprise_id, name);
        return {
          _id: place + 1,
          ...refOf(resource),
          employment_role: currentProfile(resource)?.employment_role,
          pay_type: profiles.findLast((one) => one.is_enabled && one.resource.work_resource_id === resource._id)
            ?.pay_type as never,
          task_role: lookup(`${WORK}_ROLES`, place ? 'CONTRIBUTOR' : undefined),
          enabled: true,
          percentage_contribution: share,
          effective_start_date: daysFromNow(from, 7),
          effective_end_date: day(until, 15),
          last_updatedAt: daysFromNow(until ?? from, 15),
        };
      }),
    });
  }

  const made: WorkProject[] = [];
  for (const sample of PROJECTS) {
    const statuses = sample.statuses.map(
      ([name, since]) => [lookup('WORK_PROJECT_STATUSES', name), daysFromNow(since, 9)] as const,
    );
    const [current_status, since] = statuses.at(-1)!;
    const parent = made.find(({ project_number }) => project_number === sample.parent);
    const project = await add(workProject, {
      ...NO_FIGURES,
      ...classified('project', 'WORK_PROJECT', sample.classes),
      enterprise: enterprise(sample.of),
      project_number: sample.number,
      project_name: sample.name,
      project_short_name: sample.short,
      project_description: sample.about,
      client: referenceTo(
        clientRef(),
        clients.find(({ client_name }) => client_name === sample.client)!,
      ),
      ...(parent && { parent_project: parent._id, parent_project_name: parent.project_name }),
      department: lookup('WORK_DEPARTMENTS', sample.department),
      project_on_track_status: onTrack('WORK_PROJECT', sample.atRisk),
      current_status,
      project_status: statuses.reduce<ProjectStatusEntry[]>((history, entry) => withStatus(history, ...entry), []),
      actual_delivery_date: sample.done === 100 ? `${since.slice(0, 10)}T00:00:00.000Z` : null,
      currency: lookup('CURRENCIES', sample.of === 3 ? 'EUR' : 'INR'),
      ...figuresOf(sample, sample.rate),
      actual_amount: sample.spent,
      project_leaders: sample.leaders.map(([name, from, to], place) => ({
        _id: place + 1,
        ...refOf(resourceOf(sample.of, name)),
        start_date: daysFromNow(from, 0),
        end_date: day(to),
        last_updatedAt: daysFromNow(to ?? from, 9),
      })),
    });
    made.push(project);
    for (const task of sample.tasks) await addItem('task', task, project, sample.rate);
    for (const ticket of sample.tickets ?? []) await addItem('ticket', ticket, project, sample.rate);
  }
});
