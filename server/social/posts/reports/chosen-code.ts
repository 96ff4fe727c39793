import { lookupCode } from '../../../../domain/admin/config/lookup-code.ts';
import { valueAt } from '../../../../domain/records/paths.ts';
import type { LookupRef } from '../../../../domain/records/references.ts';
import { notValid } from '../../../engine/http/refusal.ts';
import type { Work } from '../../../engine/work.ts';

/** The reason or status that a body names at `path`, as a lookup or by its name: one of the platform's or the caller's own. */
export async function chosenCode(work: Work, type: string, body: unknown, path: string): Promise<LookupRef> {
  const sent = valueAt(body, path);
  const name = typeof sent === 'string' ? sent : valueAt(sent, 'lookup_name');
  const code = await work.records.first(lookupCode, {
    all: [
      { path: 'enterprise.enterprise_id', is: [0, work.caller.enterprise.enterprise_id] },
      { path: 'lookupType.lookup_type_name', is: type },
      { path: 'lookup_name', is: typeof name === 'string' ? [name] : [] },
    ],
  });
  if (!code) throw notValid(path);
  return { lookup_id: code._id, lookup_name: code.lookup_name, description: code.description };
}
