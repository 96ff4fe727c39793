import { DEFAULT_LANGUAGE, textIn } from '../../../domain/admin/config/languages.ts';
import { isSameTranslation } from '../../../domain/admin/config/menu-editing.ts';
import { MENU_SWITCHES, menuItem, type MenuItem } from '../../../domain/admin/config/menu.ts';
import { moduleSettings } from '../../../domain/admin/config/module-settings.ts';
import type { EnterpriseRef } from '../../../domain/records/references.ts';
import { taken } from '../../engine/http/refusal.ts';
import { collection, type Draft } from '../../engine/records/collection.ts';
import { enterpriseIdOf } from '../../engine/records/records.ts';
import { sharedRecords } from '../../engine/records/shared-records.ts';
import type { Work } from '../../engine/work.ts';
import { checkedEntries, dropUnusedPictures, pageNamed, withoutBlanks } from './menu-entries.ts';
import { keepWayBack } from './menu-way-back.ts';

/** Keeps the declared members of the nested fields. */
function tidy(draft: Draft<MenuItem>, before?: MenuItem): void {
  if (draft.menu_type)
    draft.menu_type = draft.menu_type.map(({ lookup_id, lookup_name }) => ({ lookup_id, lookup_name }));
  if ('icon' in draft) {
    const { icon_id, icon_name, icon_display_name, icon_color = before?.icon.icon_color } = draft.icon!;
    draft.icon = withoutBlanks({ icon_id, icon_name, icon_display_name, icon_color });
  }
  if ('menu_settings' in draft) {
    const settings = { ...before?.menu_settings, ...draft.menu_settings };
    const switches = Object.fromEntries(MENU_SWITCHES.map((name) => [name, settings[name] === true]));
    draft.menu_settings = withoutBlanks({ ...switches, action_type: settings.action_type });
  }
  if ('language_translations' in draft) {
    const entries = (draft.language_translations = (draft.language_translations || []).map(withoutBlanks));
    const twin = entries.findIndex((entry, i) => entries.slice(0, i).some((other) => isSameTranslation(entry, other)));
    if (twin >= 0) throw taken(`language_translations.${twin}.language`);
  }
}

type Presented = MenuItem & { enterpriseObj?: { enterprise: EnterpriseRef }; enterprises?: object };

/** Pages are called as the enterprise calls them now. The entries are long, so replies carry them once. */
async function namePages(menus: Presented[], work: Work, language = DEFAULT_LANGUAGE): Promise<void> {
  const enterprise = menus[0]?.enterpriseObj?.enterprise;
  if (!enterprise) return;
  const pages = await sharedRecords(work.records, moduleSettings, enterprise.enterprise_id);
  const names = new Map(pages.map((page) => [page._id, textIn(page, 'page_display_name', language)]));
  for (const menu of menus) {
    menu.enterpriseObj = menu.enterprises = { enterprise };
    const named = menu.submenu.flatMap((entry) => [
      entry.submenu_page,
      ...entry.dropdown_menu.map((item) => item.dropdown_menu_name),
    ]);
    for (const page of [menu.menu_page ?? [], named].flat())
      page.page_display_name = names.get(page.page_id) ?? page.page_display_name;
  }
}

export default collection(menuItem, {
  scope: 'shared',
  sort: 'display_sequence$1',
  sortAs: { menutypeDisplay: 'menu_type.lookup_name' },
  defaults: () => ({ submenu: [], language_translations: [] }),
  async beforeWrite({ draft, work, before, files, enterpriseId }) {
    // The code knows its own menus by their names.
    if (before && !before.created_by) delete draft.menu_name;
    tidy(draft, before);
    const pages = await work.records.find(moduleSettings);
    if (draft.menu_page?.page_id) draft.menu_page = pageNamed(pages, draft.menu_page, 'menu_page', before?.menu_page);
    else delete draft.menu_page;
    if ('submenu' in draft)
      draft.submenu = await checkedEntries(
        draft.submenu || [],
        before?.submenu ?? [],
        pages,
        { files, enterpriseId },
        work,
      );
    await keepWayBack(work, enterpriseId, before?._id ?? 0, draft);
  },
  present: ({ records: menus, work, request }) => namePages(menus, work, request?.language),
  afterWrite: ({ record: menu, work, before }) => dropUnusedPictures(work, before, menu),
  async beforeRemove({ record: menu, work }) {
    await keepWayBack(work, enterpriseIdOf(menu), menu._id);
    dropUnusedPictures(work, menu);
  },
});
