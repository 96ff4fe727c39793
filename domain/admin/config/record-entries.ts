import { objectTypesEnum } from '../../constants/object-types.ts';
import type { DropdownMenuItem, SubmenuItem } from './menu.ts';
import { stepsOf } from './menu-routes.ts';

/** Entries that need an open record are disabled without one. */
export type Waiting<T> = T & { readonly class: '' | 'disabled' };

const isFinanceSettings = (page: string | undefined) => page?.toUpperCase() === objectTypesEnum.FINANCESETTINGS;

const isRecordId = (step: string | undefined): step is string => step !== undefined && /^\d+$/.test(step);

/** The steps that may name an open record. The id before a last "create" is the enterprise's. */
const recordSteps = (address: string): string[] => {
  const route = stepsOf(address);
  return route.at(-1) === 'create' ? route.slice(0, -2) : route;
};

const ID_PLACE = /(?<=\/):?id(?=\/|$)/;

/** Replaces the path's id placeholder. */
export const withRecordId = (path: string, id: string | number): string => path.replace(ID_PLACE, String(id));

/** A page that is about no single record can always be opened. */
const needsRecord = ({ navigation_path }: DropdownMenuItem) => ID_PLACE.test(navigation_path);

const filled = <T extends { navigation_path: string }>(entry: T, id: string | undefined): Waiting<T> => ({
  ...entry,
  class: '',
  ...(id !== undefined && { navigation_path: withRecordId(entry.navigation_path, id) }),
});

/** Pages about one record of another entry's list can be opened while such a record is open. */
export function recordEntries(
  entries: readonly SubmenuItem[],
  chosen: SubmenuItem | undefined,
  address: string,
): Waiting<SubmenuItem>[] {
  const route = recordSteps(address);
  const step = chosen?.parent_submenu_id ? route[2] : route.at(-2);
  const id = isRecordId(step) ? step : undefined;
  return entries.map((entry) => {
    const ready = !entry.parent_submenu_id || (id !== undefined && entry.parent_submenu_id === chosen?.submenu_id);
    return ready ? filled(entry, id) : { ...entry, class: 'disabled' };
  });
}

/** Of the pages about one record, a bar lists the open one and those below the chosen entry: no other can be reached. */
export const isListedBeside = ({ parent_submenu_id, submenu_id }: SubmenuItem, chosen: SubmenuItem | undefined) =>
  !parent_submenu_id || [parent_submenu_id, submenu_id].includes(chosen?.submenu_id ?? NaN);

/** The drop-down entries on the page of an address. */
export function recordItems(items: readonly DropdownMenuItem[], address: string): Waiting<DropdownMenuItem>[] {
  const [, , page, record] = recordSteps(address);
  // The page that an entry opens may have the record's id one step earlier.
  const id = [record, page].find(isRecordId);
  const ready = id !== undefined || isFinanceSettings(page);
  return items.map((item) => (ready || !needsRecord(item) ? filled(item, id) : { ...item, class: 'disabled' }));
}

/** The drop-down entries of an entry that was chosen just now: no record is open yet. */
export const itemsOf = (entry: SubmenuItem): Waiting<DropdownMenuItem>[] =>
  (entry.dropdown_menu ?? []).map((item) => ({
    ...item,
    class: isFinanceSettings(stepsOf(entry.navigation_path)[2]) || !needsRecord(item) ? '' : 'disabled',
  }));

const isIdPlace = (step: string | undefined) => step === 'id' || step === ':id';

/** The drop-down entry of the open page: of the same module and page, and what follows them is named in both. */
export function openItem<T extends DropdownMenuItem>(items: readonly T[], address: string): T | undefined {
  const route = stepsOf(address);
  const name = isRecordId(route[3]) ? route[4] : route[3];
  return items.find(({ navigation_path }) => {
    const path = stepsOf(navigation_path);
    const isSamePage = [1, 2].every((i) => path[i] === route[i] || (isIdPlace(path[i]) && isRecordId(route[i])));
    return isSamePage && (name === undefined ? path.length === route.length : path.slice(3, 5).includes(name));
  });
}
