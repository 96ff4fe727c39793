/*
 * Gathers what a rights matrix needs and turns it into rows and groups for the form. `build` reads
 * pages, menus, the rights that the person may give and the saved record side by side, makes a
 * blank matrix for the kind of record, lays the saved rights over it and leaves the grouping and
 * locking to `matrixGroups`.
 */
import { inject, Injectable } from '@angular/core';
import { TranslateService } from '@ngx-translate/core';
import { menusInUse } from '../../../../domain/admin/config/menu-rules.ts';
import type { MenuItem } from '../../../../domain/admin/config/menu.ts';
import {
  indexOf,
  laidOver,
  menuAndActionMatrix,
  menuMatrix,
  pageMatrix,
} from '../../../../domain/admin/users/rights-matrix.ts';
import { menuSettingsByRole, type RoleRights, roleRightsByPage } from '../../../../domain/admin/users/role-rights.ts';
import type { RecordCore } from '../../../../domain/records/record-core.ts';
import type { ModuleManagerListJson } from '../../../core/configuration/configuration-service.ts';
import { LookupNames } from '../../../core/configuration/lookup-names.ts';
import { PublishedFiles } from '../../../core/configuration/published-files.ts';
import { Collections } from '../../../core/rest/collections.ts';
import { matrixGroups } from './matrix-groups.ts';

/** What a matrix starts from: the record that is shown or edited, or the model of a new one. */
export interface MatrixSource {
  readonly record?: RoleRights;
  readonly model?: number;
}

/** The order in which people look for rights; the rest follows as configured. */
const FIRST_ACTIONS = ['view', 'create', 'edit', 'delete', 'activate', 'inactivate'];
/**
 * Other actions get 6, the place after 'inactivate'. A bare `indexOf` would give them -1 and put
 * them first. As sorting is stable, they keep their configured order among themselves.
 */
const placeOf = (field: string) =>
  FIRST_ACTIONS.includes(field) ? FIRST_ACTIONS.indexOf(field) : FIRST_ACTIONS.length;

/** Builds the rights matrices from an enterprise's current menus and pages. */
@Injectable({ providedIn: 'root' })
export class RightsMatrices {
  readonly #files = inject(PublishedFiles);
  readonly #collections = inject(Collections);
  readonly #lookups = inject(LookupNames);
  readonly #texts = inject(TranslateService);

  async build(core: RecordCore<RoleRights>, enterpriseId: number, { record, model }: MatrixSource) {
    const client = this.#collections.of(core);
    const query = [['enterprise.enterprise_id', enterpriseId]] as const;
    // Rights by page don't use the menus, so that file isn't read for them. A chosen model takes
    // precedence over the record as the source of the saved rights. If one request fails, the
    // whole build fails, and the caller has to deal with it.
    const [pages, allMenus, { keys }, saved] = await Promise.all([
      this.#pages(enterpriseId),
      core === roleRightsByPage ? [] : this.#files.getDynamicJson<MenuItem[]>(enterpriseId, 'menu_manager', '', true),
      client.special<{ keys: string[] | null }>('grantable', query, true),
      model === undefined ? record : client.get(model, query, true),
    ]);
    const menus = menusInUse(allMenus);
    // The kind is told by comparing the `core` object itself, so callers have to pass the very
    // constants from the domain, not copies. Anything else than the first two gets menus together
    // with actions.
    const blank =
      core === roleRightsByPage
        ? pageMatrix(pages)
        : core === menuSettingsByRole
          ? menuMatrix(menus)
          : menuAndActionMatrix(menus, pages);
    const applications = new Map(pages.map(({ module, application }) => [module.page_name, application.lookup_id]));
    // Without saved rights the blank matrix is used as it is. A `keys` of null means no limit,
    // while an empty list means that nothing may be given. Only a stored record is passed on, not
    // a model, because `matrixGroups` strips a copy down to what the person may give.
    return matrixGroups(laidOver(blank, indexOf(saved?.role_rights ?? [])), {
      grantable: keys ? new Set(keys) : undefined,
      record,
      applicationOf: (page) => this.#lookups.lookupLanguageTranslations(applications.get(page)),
      actionName: (field) => this.#actionName(field),
    });
  }

  async #pages(enterpriseId: number) {
    const file = await this.#files.getDynamicJson<ModuleManagerListJson>(enterpriseId, 'module_manager', 'list', true);
    // The actions become a sorted list of their names, and a page without any gets an empty list.
    // `flat` and `map` make new arrays, so sorting in place doesn't touch the file's content.
    return Object.values(file)
      .flat()
      .map((page) => ({ ...page, actions: Object.keys(page.actions ?? {}).sort((a, b) => placeOf(a) - placeOf(b)) }))
      .sort((a, b) => a.page_display_name.localeCompare(b.page_display_name));
  }

  /** Most rights are named like the button that they bring. */
  #actionName(field: string): string {
    // `instant` returns the key itself when there is no translation, which is how a missing one is
    // noticed. For 'bulk_edit' the two keys are tried in turn, and if both are missing the label
    // is 'bulk edit'.
    const keys = [`ROLE_RIGHTS.ACTION_${field.toUpperCase()}`, `COMMON_BUTTONS.BUTTON_${field.toUpperCase()}`];
    return keys.find((key) => this.#texts.instant(key) !== key) ?? field.replaceAll('_', ' ');
  }
}
