import type { Condition } from '../../engine/records/conditions.ts';
import type { Visible } from '../../engine/records/hooks.ts';
import { inCircle, isPlatform } from '../../engine/session/caller.ts';

/** A collection's `visible`: disabled records are seen by their enterprise's administrators only. */
export function enabledUnlessAdmin({ work: { caller } }: Visible): Condition | undefined {
  if (isPlatform(caller)) return undefined;
  const kept = [...caller.enterprises].filter((id) => inCircle(caller, 'admins', id));
  return {
    any: [
      { path: 'is_enabled', is: true },
      { path: 'enterprise.enterprise_id', is: kept },
    ],
  };
}
