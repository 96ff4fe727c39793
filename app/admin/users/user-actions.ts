/*
 * Declares what can be done with a person's profile and the rules for when each action is offered.
 * An entry of `userActions` may test the profile and page context in `when`, and does its work in
 * `run` through injected services. `isManaged` and `isSwitchable` are exported so that other pages
 * can apply the same rules. Both status actions come from `switching`, which uses `changeStatus`
 * in lists and `changeStatusInView` on the view.
 */
import { inject } from '@angular/core';
import { Router } from '@angular/router';
import { mayManage } from '../../../domain/admin/users/managing-people.ts';
import { userProfile, type ManagedProfile } from '../../../domain/admin/users/user-profile.ts';
import { Dialogs } from '../../core/dialogs/dialogs.ts';
import { PageNavigation } from '../../core/navigation/page-navigation.ts';
import { UiUtilsService } from '../../core/notices/ui-utils.ts';
import { Collections } from '../../core/rest/collections.ts';
import { UserService } from '../../core/users/user-service.ts';
import { Locator } from '../../facilities/index.ts';
import type { RecordAction } from '../../framework/actions/record-action.ts';
import type { PageContext } from '../../framework/kinds/kind.ts';
import { PersonActions } from '../../social/index.ts';
import { GroupHandOver } from './group-hand-over.ts';

type Action = RecordAction<ManagedProfile>;
type Context = PageContext<ManagedProfile>;

export const USERS_LIST = '/users/users/list';

const statusOf = ({ status }: ManagedProfile) => status.lookup_name;
const isOther = ({ _id }: ManagedProfile, { me }: Context) => _id !== me;
/**
 * One's own profile passes whatever the role; for anybody else `mayManage` weighs the two roles.
 */
export const isManaged = (person: ManagedProfile, context: Context) =>
  !isOther(person, context) || mayManage(context.role, person.user_role.lookup_name);
/**
 * Narrower than `isManaged`: one's own profile passes there but not here, so nobody is offered a
 * switch of their own status.
 */
export const isSwitchable = (person: ManagedProfile, context: Context) =>
  isOther(person, context) && isManaged(person, context);
/**
 * The profile's `_id` goes out as `user_id`. The profile's own `user_id` refers to the account and
 * is not passed on.
 */
const asPerson = (person: ManagedProfile) => {
  const { _id, f_name, l_name, user_role, user_image_path, user_image_name } = person;
  return { user_id: _id, f_name, l_name, user_role, user_image_path, user_image_name };
};
/**
 * The status is tested first, so `PersonActions` is asked only about active people.
 */
const isReachable = (tool: 'chat' | 'call') => (person: ManagedProfile) =>
  statusOf(person) === 'ACTIVE' && inject(PersonActions).offers(tool, asPerson(person));

function changeStatus(person: ManagedProfile): Promise<void> {
  // Fetched here because the callback below may run after the injection context has ended.
  const handOver = inject(GroupHandOver);
  const state = statusOf(person) === 'ACTIVE' ? 'ACTIVATE' : 'INACTIVATE';
  return inject(UserService).changeStatus(person, state, () => handOver.ask(person));
}

/** The view's toggle also inactivates a closed account, and leads to the list whatever the answer. */
async function changeStatusInView(person: ManagedProfile): Promise<void> {
  // All services are taken before the first `await`; calling `inject` after the dialog would
  // throw.
  const [dialogs, users, handOver] = [inject(Dialogs), inject(UserService), inject(GroupHandOver)];
  const [profiles, notices] = [inject(Collections).of(userProfile), inject(UiUtilsService)];
  const [navigation, router] = [inject(PageNavigation), inject(Router)];
  // Only `INACTIVE` leads to enabling. `ACTIVE` and `DEACTIVATE` both give false, so both end as
  // `INACTIVE`.
  const is_enabled = statusOf(person) === 'INACTIVE';
  if (await dialogs.confirm(`COMMON_CONFIRM_MESSAGES.CONFIRM_RECORD_${is_enabled ? 'ACTIVATE' : 'INACTIVATE'}`)) {
    // Only an active person's groups need a hand-over. Otherwise the list is empty, which is
    // truthy and passes the next check.
    const dependent_groups = statusOf(person) === 'ACTIVE' ? await handOver.ask(person) : [];
    // A hand-over without an answer ends here, with nothing patched and no navigation, whereas a
    // refused confirmation still leads to the list.
    if (!dependent_groups) return;
    // The notice, the change event and the navigation follow only when this patch succeeds; a
    // rejection leaves the function at once.
    await profiles.patch(person._id, {
      is_enabled,
      enterprise: { enterprise_id: person.enterprise.enterprise_id },
      status: await users.getUserStatus(is_enabled ? 'ACTIVE' : 'INACTIVE', person),
      dependent_groups,
    });
    notices.displaytoastMessage(`COMMON_TOAST_MESSAGES.TOAST_RECORD_IS_${is_enabled ? 'ENABLED' : 'DISABLED'}`);
    navigation.changeEvent('users');
  }
  await router.navigateByUrl(USERS_LIST);
}

/**
 * `listed` is the one status accepted in a list, `viewed` the statuses accepted on the view. A
 * profile with `DEACTIVATE` thus gets INACTIVATE on its view but no switch in a list.
 */
const switching = (right: 'ACTIVATE' | 'INACTIVATE', listed: string, viewed: readonly string[]): Action => ({
  right: ['USERS', right],
  icon: right === 'ACTIVATE' ? 'circle-check' : 'ban',
  label: `COMMON_BUTTONS.BUTTON_${right}`,
  when: (person, context) => isSwitchable(person, context) && statusOf(person) === listed,
  run: changeStatus,
  toast: undefined,
  after: 'reload',
  view: {
    when: (person, context) => isSwitchable(person, context) && viewed.includes(statusOf(person)),
    run: changeStatusInView,
    after: 'stay',
  },
});

/** On the floor plan where the person is; otherwise one map for each address. */
async function locate({ _id, address = [] }: ManagedProfile): Promise<void> {
  const [locator, notices] = [inject(Locator), inject(UiUtilsService)];
  if (await locator.singlelocateuser(_id, 'users')) return;
  // No return is needed after the notice, as the loop below has nothing to go through.
  if (!address.length) notices.displayNotice('NOTIFICATIONS.VALID_LOCATION_NOT_FOUND', 2000);
  for (const one of address) {
    // Coordinates are stored longitude first: `[4.9, 52.4]` gives latitude 52.4. Without them both
    // are `undefined`, and the map has only the address to go by.
    const [longitude, latitude] = (one as { geo_coordinates?: number[] }).geo_coordinates ?? [];
    locator.openMapsApplication({ ...one, latitude, longitude });
  }
}

/** What every list of profiles offers for a person: users, athletes, coaches. */
export const userActions = {
  EDIT: { right: ['USERS', 'EDIT'], when: isManaged, go: ({ _id }) => `/users/users/${_id}/edit` },
  MESSAGE: {
    guest: 'sign-in',
    view: true,
    when: isReachable('chat'),
    run: (one) => inject(PersonActions).chat(asPerson(one)),
  },
  VOIPCALL: {
    right: 'CALL',
    view: true,
    when: isReachable('call'),
    run: (person) => inject(PersonActions).call(asPerson(person)),
  },
  LOCATE: { view: true, run: locate },
  REPORT: {
    label: 'COMMON_BUTTONS.BUTTON_REPORT',
    icon: 'flag',
    right: true,
    guest: 'sign-in',
    view: true,
    when: isOther,
    run: (person) => inject(PersonActions).report(asPerson(person)),
  },
  ACTIVATE: switching('ACTIVATE', 'INACTIVE', ['INACTIVE']),
  INACTIVATE: switching('INACTIVATE', 'ACTIVE', ['ACTIVE', 'DEACTIVATE']),
} as const satisfies Record<string, Action>;
