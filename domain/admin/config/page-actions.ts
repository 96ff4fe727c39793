import type { PageKind } from '../../constants/pages.ts';
import { grants, type RoleRightsByPageJson } from '../users/page-rights.ts';
import { BELONGS_TO } from '../users/rights-matrix.ts';
import { type ModuleSettings, switchesAsFlags } from './module-settings.ts';

type Settings = Pick<ModuleSettings, 'actions'>;
const lacks = ({ actions }: Settings, action: string): boolean =>
  actions.some(({ field, is_enabled }) => field === action && !is_enabled);

/** A page without "view" is switched off: for everybody, whatever else they might do there. */
export const isOff = (page: Settings): boolean => lacks(page, 'view');

/** Pages with settings of their own that make no sense without another. */
const PART_OF: Readonly<Record<string, PageKind>> = {
  POLL: 'POLLS',
  POSTS: 'POST',
  POST_DRAFTS: 'POST',
  ...BELONGS_TO,
};

/** The names of the pages that are switched off, by themselves or with the page that they are a part of. */
export function offPages(pages: readonly ModuleSettings[]): ReadonlySet<string> {
  const off = new Set(pages.filter(isOff).map(({ module }) => module.page_name));
  for (const [part, whole] of Object.entries(PART_OF)) if (off.has(whole)) off.add(part);
  return off;
}

/**
 * No role has an action that is switched off for its page, nor any on what belongs to a page that it doesn't see. Give
 * the disabled settings too: what they switch off stays off.
 */
export function withinActions(rights: RoleRightsByPageJson, pages: readonly ModuleSettings[]): RoleRightsByPageJson {
  const limited = { ...rights };
  const allOff = offPages(pages);
  for (const page of pages) {
    const granted = rights[page.module.page_name];
    const whole = BELONGS_TO[page.module.page_name];
    // A page without "view" is for changing what the other one shows.
    const needed = page.actions.some(({ field }) => field === 'view') ? 'view' : 'edit';
    const isMissing =
      !!whole &&
      (!grants(rights, whole, needed) || pages.some((one) => one.module.page_name === whole && lacks(one, needed)));
    const isClosed = allOff.has(page.module.page_name) || isMissing;
    const off = switchesAsFlags(page.actions.filter(({ is_enabled }) => !is_enabled));
    if (!granted || !(isClosed || Object.keys(off).length)) continue;
    const fields = granted.page_settings?.['actions']?.setting_fields ?? {};
    const none = Object.fromEntries(Object.keys(fields).map((field) => [field, false]));
    limited[page.module.page_name] = {
      enabled: granted.enabled && !isClosed,
      page_settings: {
        ...granted.page_settings,
        actions: { setting_fields: { ...fields, ...(isClosed && none), ...off } },
      },
    };
  }
  return limited;
}
