/*
 * Publishes one menu file per language for each enterprise. The menus are read and put in sequence
 * once, stripped by forAnyone of what the public should not get, and then worded by translated for
 * each language with the page names of that language.
 */
import { LANGUAGES, textIn } from '../../../domain/admin/config/languages.ts';
import { inSequence, translates } from '../../../domain/admin/config/menu-editing.ts';
import { menuItem, type MenuItem } from '../../../domain/admin/config/menu.ts';
import { type ApplicationPage, moduleSettings } from '../../../domain/admin/config/module-settings.ts';
import { publication } from '../../engine/publisher/publication.ts';
import { sharedRecords } from '../../engine/records/shared-records.ts';
import { withoutPeople } from '../../engine/records/without-people.ts';

/** A caption is its own translation; else the page's name, unless an administrator has worded it. */
function translated(menu: MenuItem, language: string, pageNames: ReadonlyMap<number, string>): MenuItem {
  // Translations that are switched off count as missing.
  const entries = menu.language_translations.filter(
    (entry) => entry.is_enabled && entry.language.language_code === language,
  );
  // Without arguments this finds the caption of the menu itself, with one page id that of a
  // sub-menu, with two that of a dropdown item. The last match wins.
  const translation = (submenu?: number, dropdown?: number) =>
    entries.findLast((entry) => translates(entry, submenu, dropdown))?.display_name;
  // A caption still equal to its original was not reworded and gives way to the page's translated
  // name: "Teachers" over "Teachers" becomes "Profesores" in Spanish, while "Our staff" stays. If
  // the page has no name here, the caption stays too.
  const captionOf = ({ page_id }: ApplicationPage, caption: string, original?: string) =>
    (caption === original && pageNames.get(page_id)) || caption;
  return {
    ...menu,
    menu_display_name: translation() ?? menu.menu_display_name,
    submenu: inSequence(menu.submenu).map((entry) => ({
      ...entry,
      submenu_display_name:
        translation(entry.submenu_page.page_id) ??
        captionOf(entry.submenu_page, entry.submenu_display_name, entry.submenu_name),
      dropdown_menu: inSequence(entry.dropdown_menu).map((item) => ({
        ...item,
        dropdown_menu_display_name:
          translation(entry.submenu_page.page_id, item.dropdown_menu_name.page_id) ??
          captionOf(item.dropdown_menu_name, item.dropdown_menu_display_name, item.dropdown_menu_lookup_name),
      })),
    })),
  };
}

/** Without the second copy of the enterprise's settings that replies carry. */
const forAnyone = (menu: MenuItem): MenuItem =>
  withoutPeople({ ...menu, enterprises: undefined, enterpriseObj: undefined });

export default publication('menu_manager', {
  from: ['menus', 'modulesettings'],
  async files(work, enterpriseId) {
    const menus = inSequence(await sharedRecords(work.records, menuItem, enterpriseId)).map(forAnyone);
    const pages = await sharedRecords(work.records, moduleSettings, enterpriseId);
    return Object.fromEntries(
      LANGUAGES.map(({ language_code }) => {
        // Keyed by page id, since menu entries refer to their pages by id.
        const pageNames = new Map(pages.map((page) => [page._id, textIn(page, 'page_display_name', language_code)]));
        return [`menu_manager/${language_code}.json`, menus.map((menu) => translated(menu, language_code, pageNames))];
      }),
    );
  },
});
