import type { CoreOf } from '../../../domain/records/record-core.ts';
import type { EnterpriseRef } from '../../../domain/records/references.ts';
import { timeOrderFault } from '../../../domain/work/projects/periods.ts';
import { workResource } from '../../../domain/work/workforce/work-resource.ts';
import { badRequest } from '../../engine/http/refusal.ts';
import type { Work } from '../../engine/work.ts';

// The report of an import is read by people, so these refusals name the person whose row is at fault.

interface Imported {
  readonly enterprise?: EnterpriseRef;
}

const named = ({ enterprise }: Imported, path: string, name: unknown) => ({
  all: [
    { path: 'enterprise.enterprise_id', is: enterprise!.enterprise_id },
    { path, is: String(name ?? '') },
  ],
});

/** The record that the rows are about, locked; nothing when they make a new one. */
export async function recordOfRows<T extends object>(core: CoreOf<T>, key: string, draft: Imported, work: Work) {
  const found = await work.records.first(core, named(draft, key, draft[key as keyof Imported]));
  return found && work.records.hold(core, found._id);
}

export async function resourceNamed(name: string | undefined, draft: Imported, work: Work): Promise<number> {
  if (!name) throw badRequest('A row names no work resource', { text: 'IMPORTS.NOBODY_NAMED' });
  const [found, namesake] = await work.records.find(workResource, named(draft, 'work_resource_name', name), {
    limit: 2,
  });
  if (!found)
    throw badRequest(`There is no work resource called ${name}`, { text: 'IMPORTS.NO_EMPLOYEE', values: { name } });
  if (namesake)
    throw badRequest(`Several work resources are called ${name}`, { text: 'IMPORTS.NAMESAKES', values: { name } });
  return found._id;
}

export function refuseReversed(name: string, start: string | undefined, end: string | null | undefined): void {
  if (timeOrderFault(start, end))
    throw badRequest(`The line of ${name} ends before it starts`, { text: 'IMPORTS.REVERSED', values: { name } });
}
