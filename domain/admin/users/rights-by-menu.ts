import {
  ACTIONS,
  actionKey,
  CACHE,
  childKey,
  fieldKey,
  type FlagIndex,
  indexOf,
  laidOver,
  pagesBehind,
  pagesBelongingTo,
  rowKey,
} from './rights-matrix.ts';
import type { RightsRow } from './role-rights.ts';

/** Page rights and menu settings arranged by menu: an entry is on when the role really sees it. */
export function arrangedByMenu(matrix: readonly RightsRow[], pages: FlagIndex, menus: FlagIndex): RightsRow[] {
  const shown = new Map<string, boolean>();
  for (const row of matrix) {
    const entries = row.children.map((child): [string, boolean] => [
      childKey(row, child),
      !!(
        menus.get(rowKey(row)) &&
        menus.get(childKey(row, child)) &&
        pagesBehind(child.page_name!).every((page) => pages.get(page))
      ),
    ]);
    for (const [key, isShown] of entries) shown.set(key, isShown);
    shown.set(
      rowKey(row),
      entries.some(([, isShown]) => isShown),
    );
  }
  return laidOver(matrix, pages, shown);
}

/** The flags of page rights and menu settings that change when the arrangement by menu is edited. */
export function changesByMenu(before: readonly RightsRow[], edited: FlagIndex): FlagIndex {
  const was = indexOf(before);
  const changes = new Map<string, boolean>();
  for (const row of laidOver(before, edited))
    for (const child of row.children) {
      const isShown = row.is_enabled && child.is_enabled;
      const entryChanged = isShown !== was.get(childKey(row, child));
      if (entryChanged) changes.set(childKey(row, child), isShown);
      if (entryChanged && isShown) changes.set(rowKey(row), true);

      const actions = child.actions ?? [];
      const changed = actions.filter((action) => action.is_enabled !== was.get(fieldKey(row, child, action)));
      const pages = pagesBehind(child.page_name!);
      for (const page of pages)
        for (const { field, is_enabled } of changed) changes.set(actionKey(page, field), is_enabled);
      // What belongs to the page is seen with Edit, not with View alone: guests see surveys, but not who has answered.
      for (const page of pagesBelongingTo(child.page_name!))
        for (const { field, is_enabled } of changed) {
          if (field === 'edit' || field === 'create') changes.set(actionKey(page, field), is_enabled);
          if (field === 'edit' && is_enabled)
            for (const key of [page, `${page}/${ACTIONS}`, actionKey(page, 'view')]) changes.set(key, true);
        }
      // A page's further entries only show or hide it.
      if (!actions.length || !(entryChanged || changed.length)) continue;
      const isOpen = isShown || actions.some(({ is_enabled }) => is_enabled);
      for (const page of pages) {
        changes.set(page, isOpen).set(`${page}/${ACTIONS}`, isOpen);
        if (entryChanged && isShown) changes.set(`${page}/${CACHE}`, true).set(`${page}/${CACHE}/is_enabled`, true);
      }
    }
  return changes;
}
