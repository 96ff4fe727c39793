import { isDeepStrictEqual } from 'node:util';
import { inSequence } from '../../../../domain/admin/config/menu-editing.ts';
import { menusInUse } from '../../../../domain/admin/config/menu-rules.ts';
import { menuItem } from '../../../../domain/admin/config/menu.ts';
import { moduleSettings } from '../../../../domain/admin/config/module-settings.ts';
import { arrangedByMenu } from '../../../../domain/admin/users/rights-by-menu.ts';
import {
  type FlagIndex,
  indexOf,
  laidOver,
  type MatrixPage,
  menuAndActionMatrix,
  menuMatrix,
  pageMatrix,
  withoutOrphans,
} from '../../../../domain/admin/users/rights-matrix.ts';
import {
  menuSettingsByRole,
  type RightsRow,
  type RoleRights,
  roleRightsByPage,
} from '../../../../domain/admin/users/role-rights.ts';
import type { CoreOf } from '../../../../domain/records/record-core.ts';
import type { EnterpriseRef, LookupRef } from '../../../../domain/records/references.ts';
import { sharedWithDisabled } from '../../../engine/records/shared-records.ts';
import { changeSettings } from '../../../engine/records/shared-settings.ts';
import { recordFor } from '../../../engine/session/role-rights-source.ts';
import type { Work } from '../../../engine/work.ts';

type Core = CoreOf<RoleRights>;
export type RightsChanges = Partial<Pick<RoleRights, 'role_rights' | 'is_enabled'>>;

/** The rights records of one role, or of one of its user types, as one enterprise has them. */
export class StoredRights {
  readonly work: Work;
  readonly enterprise: EnterpriseRef;
  readonly role: LookupRef;
  readonly typeId?: number;

  constructor(work: Work, enterprise: EnterpriseRef, role: LookupRef, typeId?: number) {
    this.work = work;
    this.enterprise = enterprise;
    this.role = role;
    this.typeId = typeId;
  }

  async own(core: Core): Promise<RoleRights | undefined> {
    return recordFor(await this.#ofRole(core), this.typeId);
  }

  /** The matrix that is in force, or that would be after these changes. A user type without one has its role's. */
  async inForce(core: Core, changes: RightsChanges = {}): Promise<RightsRow[] | undefined> {
    const records = await this.#ofRole(core);
    const own = { ...recordFor(records, this.typeId), ...changes };
    const candidates = this.typeId ? [own, recordFor(records)] : [own];
    return candidates.find((record) => record?.role_rights && record.is_enabled !== false)?.role_rights;
  }

  /** The matrix for the current pages or menus, with the stored flags and then these. Nothing else of a request is stored. */
  async matrix(core: Core, flags: FlagIndex = new Map()): Promise<RightsRow[]> {
    const blank = core === menuSettingsByRole ? menuMatrix(await this.#menus(true)) : pageMatrix(await this.#pages());
    const records = await this.#ofRole(core);
    const stored = (recordFor(records, this.typeId) ?? recordFor(records))?.role_rights ?? [];
    return withoutOrphans(laidOver(blank, indexOf(stored), flags));
  }

  /** With `rows` it is what it will be once they are stored as the matrix of `written`. */
  async byMenu(written?: Core, rows?: readonly RightsRow[]): Promise<RightsRow[]> {
    const flagsOf = async (core: Core) => indexOf((core === written && rows) || (await this.matrix(core)));
    return arrangedByMenu(
      menuAndActionMatrix(await this.#menus(), await this.#pages()),
      await flagsOf(roleRightsByPage),
      await flagsOf(menuSettingsByRole),
    );
  }

  /** Changes the record, or the enterprise's settings of the platform's one, or adds it. Checks nothing. */
  async store(core: Core, changes: RightsChanges): Promise<void> {
    const { work, enterprise } = this;
    const own = await this.own(core);
    if (!own) {
      const covered = { enterprise, user_role: this.role, user_type_id: this.typeId };
      await work.records.insert(core, { ...covered, role_rights: [], is_enabled: true, ...changes });
    } else if (!isDeepStrictEqual(own, { ...own, ...changes })) {
      const stored = (await work.records.hold(core, own._id))!;
      const isOwner = stored.enterprise.enterprise_id === enterprise.enterprise_id;
      const collection = work.server.collection(core.path)!;
      await work.records.update(
        core,
        own._id,
        isOwner ? changes : changeSettings(collection, stored, changes, enterprise, work),
      );
    }
  }

  #ofRole(core: Core): Promise<RoleRights[]> {
    const role = { path: 'user_role.lookup_name', is: this.role.lookup_name };
    return sharedWithDisabled(this.work.records, core, this.enterprise.enterprise_id, [role]);
  }

  /** Also the disabled ones, whose rights must still be there when they are enabled again. */
  async #pages(): Promise<MatrixPage[]> {
    const owners = { path: 'enterprise.enterprise_id', is: [0, this.enterprise.enterprise_id] };
    const pages = await this.work.records.find(moduleSettings, owners, { sort: '_id$1' });
    return pages.map((page) => ({ ...page, actions: (page.actions ?? []).map(({ field }) => field) }));
  }

  async #menus(withDisabled = false) {
    const menus = await sharedWithDisabled(this.work.records, menuItem, this.enterprise.enterprise_id);
    return inSequence(withDisabled ? menus : menusInUse(menus)).map((menu) => ({
      ...menu,
      submenu: inSequence(menu.submenu),
    }));
  }
}
