import { badRequest } from '../http/refusal.ts';
import type { Work } from '../work.ts';
import type { Collection } from './collection.ts';

/** Names, ids and flags narrow a pick list; other fields that it does not show can't be found out by asking for them. */
const NARROWS = /(^|[._])(id|name)$|(^|\.)is_\w+$/;
const DATES = ['createdAt', 'updatedAt'];

/** The fields that the options of a pick list carry. */
export const pickedFields = ({ core, pick }: Collection): string[] => ['_id', 'ID', 'NAME', core.display, ...(pick?.fields ?? [])];

const isWithin = (path: string, outer: string) => `${path}.`.startsWith(`${outer}.`);

/** What a request may filter and sort by: gives the path to look at, or refuses one that the caller is never shown. */
export async function askedFields(collection: Collection, work: Work, picking: boolean): Promise<(path: string) => string> {
  const { core, scope } = collection;
  const secrets = Object.entries(core.fields ?? {}).flatMap(([path, spec]) => (spec?.kind === 'secret' ? [path] : []));
  const hidden = ['enterprises', ...secrets, ...((await collection.hidden?.(work)) ?? []), ...(work.caller.role ? [] : ['created_by', 'updated_by'])];
  const shown = [...pickedFields(collection), ...DATES];
  return (asked) => {
    // Of a shared record, callers see their own enterprise's settings under these names.
    const path = scope === 'shared' ? asked.replace(/^enterprise(s|Obj)\./, '') : asked;
    const isHidden = hidden.some((one) => isWithin(path, one) || isWithin(one, path));
    const isOpen = !picking || NARROWS.test(path) || shown.some((one) => isWithin(path, one));
    if (isHidden || !isOpen) throw badRequest(`Not a field: ${asked.slice(0, 80)}`);
    return path;
  };
}
