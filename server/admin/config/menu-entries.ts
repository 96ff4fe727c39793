import { nextSubmenuId } from '../../../domain/admin/config/menu-editing.ts';
import {
  type DropdownMenuItem,
  menuItem,
  SUBMENU_IMAGES,
  type SubmenuItem,
} from '../../../domain/admin/config/menu.ts';
import type { ApplicationPage, ModuleSettings } from '../../../domain/admin/config/module-settings.ts';
import { uploadKindOf } from '../../engine/files/file-kind.ts';
import { dropFile, keepFile } from '../../engine/files/stored-files.ts';
import { notValid, wrongFile } from '../../engine/http/refusal.ts';
import { entryLists, routesOf, setRoutes, type StoredMenu } from '../../engine/pages/register-menus.ts';
import type { BeforeWrite } from '../../engine/records/hooks.ts';
import type { Work } from '../../engine/work.ts';

/** Forms send what was left empty as `null` or as an empty text; the store has no member for it. */
export const withoutBlanks = <T extends object>(fields: T): T =>
  Object.fromEntries(Object.entries(fields).filter(([, value]) => (value ?? '') !== '')) as T;

/** The page that a body names in `field` by its id. A stored copy stays as it is, so that saving changes nothing. */
export function pageNamed(
  pages: readonly ModuleSettings[],
  { page_id }: ApplicationPage,
  field: string,
  stored?: ApplicationPage,
) {
  const page = stored?.page_id === page_id ? stored : pages.find(({ _id }) => _id === page_id)?.module;
  if (!page) throw notValid(field);
  return page;
}

const dropdownOf = (sent: DropdownMenuItem, pages: readonly ModuleSettings[], at: string): DropdownMenuItem => ({
  ...withoutBlanks(sent),
  dropdown_menu_name: pageNamed(pages, sent.dropdown_menu_name, `${at}.dropdown_menu_name`),
  default_view: sent.default_view ?? '',
});

/** In the form in which pages declare their entries, so that one that was not touched goes on following the code. */
function entryOf(
  sent: SubmenuItem,
  stored: SubmenuItem | undefined,
  pages: readonly ModuleSettings[],
  at: string,
): SubmenuItem {
  const page = pageNamed(pages, sent.submenu_page, `${at}.submenu_page`, stored?.submenu_page);
  return {
    ...withoutBlanks({
      ...sent,
      is_url_override: sent.is_url_override || undefined,
      facility_types: sent.facility_types?.length ? sent.facility_types : undefined,
      // A picture's place never comes from the body, which only says that it stays.
      menu_image: sent.menu_image?.name === stored?.menu_image?.name ? stored?.menu_image : undefined,
    }),
    submenu_page: page,
    submenu_name: sent.submenu_name || page.page_display_name,
    default_view: sent.default_view ?? '',
    parent_submenu_id: sent.parent_submenu_id || '',
    dropdown_menu: (sent.dropdown_menu || []).map((item, i) => dropdownOf(item, pages, `${at}.dropdown_menu.${i}`)),
  };
}

/** The sub-menus to store for those that were sent, with their pages, routes and new pictures. */
export async function checkedEntries(
  sent: readonly SubmenuItem[],
  stored: readonly SubmenuItem[],
  pages: readonly ModuleSettings[],
  { files, enterpriseId }: Pick<BeforeWrite<object>, 'files' | 'enterpriseId'>,
  work: Work,
): Promise<SubmenuItem[]> {
  for (const entry of sent) entry.submenu_id ||= nextSubmenuId(sent.filter(({ submenu_id }) => submenu_id));
  const storedById = new Map(stored.map((entry) => [entry.submenu_id, entry]));
  const entries = sent.map((entry, i) => entryOf(entry, storedById.get(entry.submenu_id), pages, `submenu.${i}`));
  setRoutes(entries, routesOf(pages));
  for (const upload of files.filter(({ part, size }) => part === SUBMENU_IMAGES && size)) {
    const [entry, found] = [entries[upload.position], await uploadKindOf(upload)];
    if (!entry || found?.kind !== 'image') throw wrongFile(`submenu.${upload.position}.menu_image.file_path`);
    const { folder, file } = await keepFile(work, menuItem, { public: true }, enterpriseId, upload, found.extension);
    entry.menu_image = { file_path: folder, name: file };
  }
  return entries;
}

const picturesOf = (menu?: StoredMenu) =>
  menu ? entryLists(menu).flatMap((entries) => entries.flatMap(({ menu_image }) => menu_image ?? [])) : [];

/** A picture of the platform stays for as long as an enterprise's own arrangement shows it. */
export function dropUnusedPictures(work: Work, before?: StoredMenu, after?: StoredMenu): void {
  const used = new Set(picturesOf(after).map(({ name }) => name));
  for (const { file_path, name } of picturesOf(before))
    if (!used.has(name)) dropFile(work, menuItem, Number(file_path.split('/')[2]), { folder: file_path, file: name });
}
