import { inject } from '@angular/core';
import { isStaff } from '../../../domain/admin/users/administrators.ts';
import type { PersonOption } from '../../../domain/events/event-people.ts';
import { profileIdOf } from '../../../domain/events/event-rules.ts';
import type { Event, EventPerson } from '../../../domain/events/event.ts';
import { EVERYONE_GROUP_NAME } from '../../../domain/social/groups/group.ts';
import { session } from '../../core/session/session.ts';
import { broughtValues } from '../../framework/forms/brought-values.ts';
import type { Changes, FormContext } from '../../framework/forms/form-context.ts';
import type { KindField, KindLayout } from '../../framework/forms/form-declaration.ts';
import type { Options } from '../../framework/forms/form-field.ts';
import { EventsService } from '../events-service.ts';

type Context = FormContext<Event>;

const groupIds = ({ values }: Context) => (values.group ?? []).map(({ group_id }) => group_id);
const lastGroupIsAll = ({ values }: Context) => values.group?.at(-1)?.group_name === EVERYONE_GROUP_NAME;

/** Everybody else makes events of their own only. */
export const choosesOwner = () => isStaff(session.role);
/** As pickers hold a person: with the plain id. */
export const plainPerson = (person: EventPerson): EventPerson => ({ ...person, user_profile_id: profileIdOf(person)! });

const searched = (find: (text: string, context: Context) => Promise<Options>) => ({
  options: (context: Context) => find('', context),
  find,
});

type OwnAddress = NonNullable<PersonOption['address']>[number];

const primaryOf = (owner: PersonOption | undefined) => (owner?.address?.[0]?.primary ? owner.address[0] : undefined);

/** All their fields, also those that are empty, so that nothing of a former owner stays. */
const placeOf = ({ address_line1, address_line2, city, country, state, ZIP }: Partial<OwnAddress> = {}) =>
  ({ address: { address_line1, address_line2, city, country, state, ZIP } }) as Partial<Event>;
const contactOf = (first: Partial<OwnAddress> = {}): Partial<Event> => ({
  contact: {
    email: first.email,
    phone_country_code: first.mobile_country_code ?? first.phone_country_code,
    phone: first.mobile_number ?? first.phone,
  },
});

/** The chosen owner's address and contact. Where the event has a facility, that is its place. */
function changedOwner(context: Context): Changes<Event> {
  const own = primaryOf(context.chosen<PersonOption>('organizer'));
  const from = (entry?: OwnAddress) => ({ ...(!context.values.facility && placeOf(entry)), ...contactOf(entry) });
  return broughtValues<Event>(context, own && from(own), from());
}

/** The signed-in person as the owner, with their address and contact. */
export async function ownedByMe({ enterprise }: Context): Promise<Partial<Event>> {
  const [me] = await inject(EventsService).getOwnerNames(enterprise.enterprise_id);
  const own = primaryOf(me);
  return me
    ? {
        organizer: { user_profile_id: me._id, f_name: me.f_name, l_name: me.l_name },
        ...(own && { ...placeOf(own), ...contactOf(own), $brought: true }),
      }
    : {};
}

const members = {
  dependsOn: ['group', 'organizer'] as const,
  ...searched(async (text, context) => {
    const ids = groupIds(context);
    if (!ids.length && context.mode === 'create') return [];
    const found = await inject(EventsService).getCoordinators(context.enterprise.enterprise_id, ids, text);
    return found.filter(({ ID }) => ID !== profileIdOf(context.values.organizer ?? undefined));
  }),
};

export const peopleFields: KindLayout<Event> = {
  group: {
    label: 'COMMON_PAGE_TITLES.GROUPS',
    clears: ['coordinators', 'invitesObj'],
    changed: (context) => ({ invite_all: !lastGroupIsAll(context), ...(choosesOwner() && { organizer: null }) }),
  },
  organizer: {
    label: 'EVENTS.EVENT_OWNER',
    in: ['create', 'edit'],
    dependsOn: ['group'],
    ...searched((text, context) =>
      inject(EventsService).getOrganizers(context.enterprise.enterprise_id, groupIds(context), text),
    ),
    changed: (context): Changes<Event> => ({
      ...(!context.values.organizer && { coordinators: [], invitesObj: [] }),
      ...changedOwner(context),
    }),
  },
  coordinators: { label: 'EVENTS.COORDINATORS', ...members },
  invitesObj: {
    label: 'COMMON_BUTTONS.BUTTON_INVITE_MEMBERS',
    in: ['create'],
    when: ({ values }) => !values.invite_all,
    ...members,
  },
  invite_all: { label: 'EVENTS.INVITE_ALL', in: ['create'], when: lastGroupIsAll, send: true },
  $invited: {
    label: 'EVENTS.INVITATIONS',
    control: 'shown',
    in: ['create'],
    when: (context) => !!groupIds(context).length && !!context.values.invite_all && !lastGroupIsAll(context),
    view: { text: () => 'EVENTS.ALL_ARE_INVITED' },
  },
  register_owner: { label: 'EVENTS.REGISTER_OWNER', in: ['create'] },
  create_group: { label: 'EVENTS.CREATE_GROUP', in: ['create'] },
  event_group_name: {
    label: 'EVENTS.GROUP_NAME',
    in: ['create'],
    when: ({ values }) => !!values.create_group,
  },
};

/** A copy has its owner first, and offers that owner's groups. */
export const copiedPeople: Record<'group' | 'organizer', Partial<KindField<Event>>> = {
  organizer: {
    dependsOn: [],
    ...searched((text, { enterprise }) => inject(EventsService).getOwnerNames(enterprise.enterprise_id, text)),
    clears: ['group', 'coordinators'],
    // The place is the copied event's.
    changed: ({ chosen }) => contactOf(primaryOf(chosen<PersonOption>('organizer'))),
  },
  group: {
    dependsOn: ['organizer'],
    ...searched(async (text, { enterprise, values: { organizer } }) =>
      organizer ? inject(EventsService).getGroupNames(enterprise.enterprise_id, profileIdOf(organizer)!, text) : [],
    ),
    changed: undefined,
  },
};
