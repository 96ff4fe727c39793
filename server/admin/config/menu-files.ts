import { LANGUAGES } from '../../../domain/admin/config/languages.ts';
import { menuItem, type MenuItem } from '../../../domain/admin/config/menu.ts';
import { moduleSettings } from '../../../domain/admin/config/module-settings.ts';
import { publication } from '../../engine/publisher/publication.ts';
import { sharedRecords } from '../../engine/records/shared-records.ts';

type Target = { submenu_page_id?: number | ''; dropdown_menu_id?: number | '' };

/** The caption of a menu or of one of its entries in a language: its own translation, else the page's, else as it is. */
function translated(menu: MenuItem, language: string, pageNames: ReadonlyMap<number, string>): MenuItem {
  const entries = menu.language_translations.filter(
    (entry) => entry.is_enabled && entry.language.language_code === language,
  );
  const captionFor = (submenu: number | undefined, dropdown: number | undefined) =>
    entries.find((entry) => {
      const target = entry as Target;
      return (target.submenu_page_id || undefined) === submenu && (target.dropdown_menu_id || undefined) === dropdown;
    })?.['display_name'] as string | undefined;
  const page = (id: number, caption: string, original: string) =>
    caption === original ? (pageNames.get(id) ?? caption) : caption;
  return {
    ...menu,
    menu_display_name: captionFor(undefined, undefined) ?? menu.menu_display_name,
    submenu: menu.submenu.map((entry) => ({
      ...entry,
      submenu_display_name:
        captionFor(entry.submenu_page.page_id, undefined) ??
        page(entry.submenu_page.page_id, entry.submenu_display_name, entry.submenu_name),
      dropdown_menu: entry.dropdown_menu.map((item) => ({
        ...item,
        dropdown_menu_display_name:
          captionFor(entry.submenu_page.page_id, item.dropdown_menu_name.page_id) ?? item.dropdown_menu_display_name,
      })),
    })),
  };
}

export default publication('menu_manager', {
  from: ['menus', 'modulesettings'],
  async files(work, enterpriseId) {
    const menus = await sharedRecords(work.records, menuItem, enterpriseId);
    const pages = await sharedRecords(work.records, moduleSettings, enterpriseId);
    menus.sort((a, b) => Number(a.display_sequence) - Number(b.display_sequence));
    return Object.fromEntries(
      LANGUAGES.map(({ language_code }) => {
        const pageNames = new Map(
          pages.flatMap((page) => {
            const entry = page.language_translations.find(
              (one) => one.is_enabled && one.language.language_code === language_code,
            );
            return entry ? [[page._id, String(entry['page_display_name'])] as const] : [];
          }),
        );
        return [`menu_manager/${language_code}.json`, menus.map((menu) => translated(menu, language_code, pageNames))];
      }),
    );
  },
});
