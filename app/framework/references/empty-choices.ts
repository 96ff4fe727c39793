import { inject, Injectable } from '@angular/core';
import { TranslateService } from '@ngx-translate/core';
import { menuRules, menusOfType, visibleEntries } from '../../../domain/admin/config/menu-rules.ts';
import type { PageKind } from '../../../domain/constants/pages.ts';
import { RightsService } from '../../core/rights/rights-service.ts';
import { session } from '../../core/session/session.ts';

/** Tells where to create the records that a list of choices lacks. */
@Injectable({ providedIn: 'root' })
export class EmptyChoices {
  readonly #rights = inject(RightsService);
  readonly #texts = inject(TranslateService);

  /** Names the menu entry of the collection's list, for those who may create something there. */
  textFor(collection: string): string {
    const rights = {
      path: (path: string, page: string) => this.#rights.getRoleFlagFromJson(path, page),
      entry: (menuId: number, submenuId: number) => this.#rights.getRoleBasedMenuFlagFromJson(menuId, submenuId),
    };
    for (const menu of menusOfType(session.menus, 'DRAWER')) {
      const entry = visibleEntries(menu, menuRules.web, rights).find(
        ({ parent_submenu_id, submenu_page }) =>
          !parent_submenu_id &&
          submenu_page.underlying_tables?.[0]?.name === collection &&
          this.#rights.can(submenu_page.page_name as PageKind, 'CREATE'),
      );
      if (entry)
        return this.#texts.instant('FORMS.CREATE_FIRST', {
          menu: menu.menu_display_name,
          page: entry.submenu_display_name,
        }) as string;
    }
    return 'FORMS.NOTHING_YET';
  }
}
