import type { PageKind } from '../../../domain/constants/pages.ts';
import type { Condition } from '../../engine/records/conditions.ts';
import type { Visible } from '../../engine/records/hooks.ts';
import { whereCallerCan } from '../../engine/records/where-caller.ts';

/** A pick list for those who see one of the pages whose forms choose from it, also without the page of its records. */
export const chosenOn =
  (...pages: readonly PageKind[]) =>
  async ({ work, picking }: Visible): Promise<Condition | undefined> =>
    picking ? { any: await Promise.all(pages.map((page) => whereCallerCan(work, page, 'VIEW'))) } : undefined;
