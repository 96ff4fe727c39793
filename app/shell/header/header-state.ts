/*
 * Supplies both headers with the profile menu, the top image, the background and the two
 * shortcuts, and carries out what a click on them asks for. Menu entries come from MenuState, are
 * filtered here, and return through profileMenuClick, which either opens a page, signs out,
 * deactivates the profile or opens a dialog. The accounts popup leads back into the same method,
 * so subscribing from there behaves like a click on the menu entry. HeaderState has no provider of
 * its own, so a component or route above its users has to provide it.
 */
import { computed, inject, Injectable } from '@angular/core';
import { withRecordId } from '../../../domain/admin/config/record-entries.ts';
import type { MenuMatch } from '../../../domain/admin/config/menu-routes.ts';
import { isDeactivation } from '../../../domain/admin/config/menu-rules.ts';
import { pageEnum } from '../../../domain/constants/pages.ts';
import { recordStatusEnum } from '../../../domain/constants/record-statuses.ts';
import { profileMenuPagesEnum } from '../../../domain/constants/vocabulary.ts';
import { EnterpriseLook } from '../../core/configuration/enterprise-look.ts';
import { Dialogs } from '../../core/dialogs/dialogs.ts';
import { MenuNavigation } from '../../core/navigation/menu-navigation.ts';
import { PageNavigation } from '../../core/navigation/page-navigation.ts';
import { AppRouteReuseStrategy } from '../../core/navigation/route-reuse.ts';
import { RightsService } from '../../core/rights/rights-service.ts';
import { session } from '../../core/session/session.ts';
import { MediaUrls } from '../../core/sync/media-urls.ts';
import { UserService } from '../../core/users/user-service.ts';
import { MenuState } from '../menus/menu-state.ts';
import { SignOut } from '../menus/sign-out.ts';
import { EnterpriseSwitch } from './enterprise-switch.ts';
import { HeaderCounts } from './header-counts.ts';
import { SignedInPerson } from './signed-in-person.ts';

const NOTIFICATIONS = '/notifications/notifications/list';
const MISSED_CALLS = '/callrecords/list/missed_calls';
const PRODUCT_LOGO = '/assets/img/logo.svg';
const { MY_PROFILE, LOGIN, CHANGE_API_END_POINT, SUBSCRIBE_ENTERPRISES } = profileMenuPagesEnum;

/**
 * Needs a signed-in user, since session.user is taken as present. _id is set after the spread so
 * that the profile's id replaces the one from the user record.
 */
function ownProfile() {
  const user = session.user!;
  return { ...user, _id: user.user_profile_id };
}

/** What both headers show and do. */
@Injectable()
export class HeaderState {
  readonly #menus = inject(MenuState);
  readonly #person = inject(SignedInPerson);
  readonly #counts = inject(HeaderCounts);
  readonly #enterprises = inject(EnterpriseSwitch);
  readonly #navigation = inject(MenuNavigation);
  readonly #pages = inject(PageNavigation);
  readonly #kept = inject(AppRouteReuseStrategy);
  readonly #users = inject(UserService);
  readonly #signOut = inject(SignOut);
  readonly #dialogs = inject(Dialogs);
  readonly #rights = inject(RightsService);

  /**
   * The subscription entry stays in the list only while the flag is on. presentStatusPopup
   * searches this filtered list, so the popup and the menu agree on whether subscribing is
   * offered.
   */
  readonly profileMenu = computed(() =>
    this.#menus
      .profile()
      .filter(
        ({ entry }) =>
          entry.submenu_page.page_name !== SUBSCRIBE_ENTERPRISES || this.#enterprises.subscribeEnterpriseFlag(),
      ),
  );
  /** The page behind a count may not be there, or not for everyone. */
  readonly showsNotifications = !this.#person.isGuestUser && this.#navigation.leads(NOTIFICATIONS);
  /**
   * All four must hold: the icon is enabled, at least one call was missed, the person has the
   * right to call records, and the menu leads to the page. A count of 0 hides the shortcut.
   */
  readonly showsMissedCalls = computed(
    () =>
      this.#counts.missedCallIcon() &&
      this.#counts.profileMissedCallsCount() > 0 &&
      this.#rights.page(pageEnum.CALL_RECORD) &&
      this.#navigation.leads(MISSED_CALLS),
  );
  readonly #look = inject(EnterpriseLook);
  readonly #urls = inject(MediaUrls);
  readonly sidebarTopImage = computed(() => this.#topImage());
  /**
   * Read once on creation. The quotes keep a path with spaces or brackets valid inside the CSS
   * url().
   */
  readonly background = `url("${inject(EnterpriseLook).getBackGroundImage()}")`;

  async profileMenuClick({ menu, entry }: MenuMatch): Promise<void> {
    // A path that opens outside the app ends here, so it is neither remembered nor opened as a
    // page.
    if (this.#navigation.opensOutside(entry.navigation_path)) return;
    this.#navigation.remember(menu, entry);
    const open = (path: string, viewKey?: string) => this.#navigation.openPage(path, menu._id, entry, true, viewKey);
    switch (entry.submenu_page.page_name) {
      case MY_PROFILE:
        // Must come before opening, or the router could bring back the kept profile view instead
        // of building a new one.
        this.#kept.clearModuleRouteCache('myprofile');
        // The path gets the id of the signed-in person, and the query key depends on the frame:
        // defaultView on the web, default_view on phones.
        return open(withRecordId(entry.navigation_path, session.me), this.#person.variant().profileViewKey);
      case LOGIN:
        // Two kinds of entry share the LOGIN page name. Only isDeactivation tells them apart: a
        // plain one asks about signing out, the other sets the person's own profile to DEACTIVATE.
        if (!isDeactivation(entry)) return this.#signOut.ask();
        return this.#users.changeStatus(ownProfile(), recordStatusEnum.DEACTIVATE);
      case CHANGE_API_END_POINT:
        return this.changeApiEndPoint();
      default:
        return open(entry.navigation_path);
    }
  }

  gotoNotifications(): Promise<void> {
    // The leading slash makes the first part empty: the parts are '', 'notifications',
    // 'notifications' and 'list'.
    return this.#pages.redirectToUrl(NOTIFICATIONS.split('/'));
  }
  gotoMissedCalls(): Promise<void> {
    return this.#pages.redirectToUrl(MISSED_CALLS.split('/'));
  }

  async presentStatusPopup(): Promise<void> {
    const { AccountsPopupComponent } = await import('./accounts-popup.component.ts');
    const subscription = this.profileMenu().find(({ entry }) => entry.submenu_page.page_name === SUBSCRIBE_ENTERPRISES);
    const choice = await this.#dialogs.open(AccountsPopupComponent, {
      data: { subscribeEnterpriseFlag: subscription !== undefined },
      panelClass: 'w80percentpopup',
      width: '440px',
    });
    // The entry is taken as present, which holds as long as the popup answers 'subscribe' only
    // when it was given a true subscribeEnterpriseFlag. Any other answer, or none, does nothing.
    if (choice === 'subscribe') await this.profileMenuClick(subscription!);
  }
  async changeApiEndPoint(): Promise<void> {
    const { ChangeApiEndPointComponent } = await import('./change-api-end-point.component.ts');
    await this.#dialogs.open(ChangeApiEndPointComponent, {
      panelClass: 'small200pxpopup',
      width: '400px',
      disableClose: true,
    });
  }

  #topImage(): string {
    const settings = this.#look.storedSettings();
    // Only an explicit false turns the enterprise logo off. Missing settings or an unset flag go
    // on to the check of path and name, where either one missing gives the product logo, too.
    if (settings?.is_header_logo_enabled === false) return PRODUCT_LOGO;
    const { enterprise_top_image_file_path: path, enterprise_top_image_file_name: name } = settings ?? {};
    return path && name ? this.#urls.checkLocalMobileDataImages(path, name) : PRODUCT_LOGO;
  }
}
