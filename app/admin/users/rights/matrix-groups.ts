import { isKeeper, KEEPER_PAGES, KEEPER_RIGHTS } from '../../../../domain/admin/users/rights-keepers.ts';
import {
  ACTIONS,
  CACHE,
  fieldKey,
  fieldsIn,
  laidOver,
  withoutOrphans,
} from '../../../../domain/admin/users/rights-matrix.ts';
import type { RightsChildRow, RightsRow, RoleRights } from '../../../../domain/admin/users/role-rights.ts';
import { type Flag, type FlagGroup, type FlagRow, hasFlag } from '../../../framework/controls/flag-matrix.ts';

/** The value of the matrix field. The groups are made once: their paths lead into `rows`, whatever is ticked. */
export interface Matrix {
  readonly rows: readonly RightsRow[];
  readonly groups: readonly FlagGroup[];
  /** The record that was chosen as its model when it was last built. */
  readonly model?: number;
}

export interface MatrixView {
  /** The keys of what the person may give; everything, when not given. */
  readonly grantable?: ReadonlySet<string>;
  /** The stored record, whose rights may stay even where the person could not give them. */
  readonly record?: Pick<RoleRights, 'user_role'>;
  applicationOf(page: string): string;
  actionName(field: string): string;
}

const SETTING_NAMES: Readonly<Record<string, string>> = {
  [ACTIONS]: 'COMMON_FIELDS.ACTIONS',
  [CACHE]: 'ROLE_RIGHTS.CACHE',
};

/** A copy of a model keeps only what the person may give. */
function limited(rows: readonly RightsRow[], grantable: ReadonlySet<string>): RightsRow[] {
  const keys = rows.flatMap((row) => [
    ...(row.page_name ? [row.page_name] : []),
    ...row.children
      .filter(({ setting }) => setting !== CACHE)
      .flatMap((child) => fieldsIn(child).map((field) => fieldKey(row, child, field))),
  ]);
  const closed = (child: RightsChildRow) => !!child.actions && !grantable.has(child.page_name!);
  const cleared = new Map(keys.filter((key) => !grantable.has(key)).map((key) => [key, false]));
  return withoutOrphans(laidOver(rows, cleared)).map((row) => ({
    ...row,
    children: row.children.map((child) => (closed(child) ? { ...child, is_enabled: false } : child)),
  }));
}

/** The sections of a matrix. Pages that the role lacks and the person can't give are left out. */
export function matrixGroups(saved: readonly RightsRow[], view: MatrixView): Matrix {
  const { grantable, record } = view;
  const rows = grantable && !record ? limited(saved, grantable) : saved;
  const isOffered = (key: string, isOn: boolean) => isOn || (grantable?.has(key) ?? true);
  const keeps = isKeeper(record?.user_role.lookup_name);
  const isKept = (page: string | undefined) => keeps && KEEPER_PAGES.includes(page ?? '');

  const lineOf = (row: RightsRow, child: RightsChildRow, path: string): FlagRow => {
    const isCache = child.setting === CACHE;
    const flags = fieldsIn(child).map((field, place): Flag => {
      const key = fieldKey(row, child, field);
      return {
        label: isCache ? 'ROLE_RIGHTS.USE_CACHE' : view.actionName(field.field),
        path: `${path}.${child.actions ? 'actions' : 'setting_fields'}.${place}.is_enabled`,
        locked: !isCache && (field.is_enabled ? keeps && KEEPER_RIGHTS.includes(key) : !isOffered(key, false)),
        basic: isCache || field.field === 'view',
      };
    });
    return {
      label: child.setting ? SETTING_NAMES[child.setting] : child.displayname,
      path: `${path}.is_enabled`,
      locked: child.is_enabled && !isCache && isKept(child.page_name ?? row.page_name),
      basic: !!child.setting,
      ...(flags.length && { flags }),
    };
  };

  const groups = rows.flatMap((row, r): FlagGroup[] => {
    const lines = row.children.flatMap((child, c) => {
      const isOn = !!child.actions && (child.is_enabled || child.actions.some(({ is_enabled }) => is_enabled));
      const isLeftOut = child.page_name !== undefined && !isOffered(child.page_name, isOn);
      return isLeftOut ? [] : [lineOf(row, child, `rows.${r}.children.${c}`)];
    });
    if (row.page_name ? !isOffered(row.page_name, row.is_enabled) : !lines.length) return [];
    return [
      {
        id: `${row.page_id ?? row.menu_management_id}_tab_id`,
        label: row.displayname,
        hint: row.page_name && view.applicationOf(row.page_name),
        path: `rows.${r}.is_enabled`,
        locked: row.is_enabled && lines.some(({ locked }) => locked),
        nested: true,
        rows: lines,
        counted: row.page_name ? (lines[0]?.flags ?? []) : lines.filter(hasFlag),
      },
    ];
  });
  return { rows, groups };
}
