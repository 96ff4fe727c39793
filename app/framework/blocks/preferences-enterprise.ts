import { session } from '../../core/session/session.ts';

type Id = number | string;

/** The enterprise whose lookups a preferences form offers, by the address of its page and the id in that address. */
export function preferencesEnterprise(path: string, routeId: Id | undefined, ofForm?: Id): Id | undefined {
  const own = session.enterprise;
  const ownId = own?._id ?? own?.enterprise_id;
  const [, , third = '', fourth = ''] = path.split(/[?#]/)[0]!.split('/').filter(Boolean);
  if (['enterprise-create', 'myprofile-edit'].includes(third)) return ownId;
  if (['enterprise-edit', 'branch-create'].includes(fourth) && routeId) return routeId;
  return ofForm || (session.hasSelectedEnterprise ? session.selectedEnterpriseId : ownId);
}
