import { inject } from '@angular/core';
import { TranslateService } from '@ngx-translate/core';
import { listPageNamesEnum } from '../../../domain/constants/list-page-names.ts';
import type { NamedPerson } from '../../../domain/records/references.ts';
import { group, type Group } from '../../../domain/social/groups/group.ts';
import { ChatOpener } from '../../core/navigation/chat-opener.ts';
import { TextForms } from '../../core/texts/text-forms.ts';
import { attributesPart } from '../../framework/blocks/attributes-part.ts';
import { actions, enterprise, figure, fixed, lookup, text } from '../../framework/columns/column.ts';
import { kind, type PageContext } from '../../framework/kinds/kind.ts';
import { mount } from '../../framework/kinds/mount.ts';
import { importing } from '../../framework/lists/header-actions.ts';
import type { ListTab } from '../../framework/lists/list-declaration.ts';
import { groupActions, isForChat, opensChat } from './group-actions.ts';
import { GroupsService } from './groups-service.ts';
import { NotificationService } from '../../notifications/index.ts';
import { PeopleListService } from './people/people-list-service.ts';
import { asOption } from './member-options.ts';

export const pictureOf = ({ group_image_path, group_image_name }: Group) =>
  group_image_name ? `${group_image_path}/${group_image_name}` : undefined;

/** The text of one's own place in a group, where there is something to say. */
export function standingKey({ current_status, is_manager, organizer }: Group, me: number): string {
  if (is_manager) return organizer.user_profile_id === me ? 'COMMON_FIELDS.ORGANIZER' : 'GROUPS.COORDINATOR';
  const keys: Partial<Record<string, string>> = {
    is_invited: 'GROUPS.YOU_ARE_INVITED',
    is_requested: 'GROUPS.YOU_HAVE_ASKED',
    is_blocked: 'GROUPS.YOU_ARE_BLOCKED',
  };
  return keys[current_status ?? ''] ?? '';
}

const say = (key: string, values?: object) => key && (inject(TranslateService).instant(key, values) as string);

/** One's own place in a group and, for its managers, the requests that wait for an answer. */
function standingOf(one: Group, { me }: PageContext<Group>): string {
  const count = one.is_manager ? one.count_requested_members : 0;
  return [say(standingKey(one, me)), count && say('GROUPS.OPEN_REQUESTS', { count })].filter(Boolean).join(' · ');
}

async function findLeaders(search: string) {
  const { result } = await inject(PeopleListService).read([
    ['membersOnly', true],
    ['search', search],
    ['limit', 50],
  ]);
  return result.result.rows.map(asOption);
}
const leaders = { options: () => findLeaders(''), find: findLeaders };

const showsOwnOnly = ({ route }: Pick<PageContext<Group>, 'route'>) => route.snapshot.data['myGroupsFlage'] === true;

const tab = (name: string, label: string): ListTab<Group> => ({
  label,
  query: [['statusMobile', name]],
  when: (context) => !showsOwnOnly(context),
});

/** The signed-in person, unless they only visit this enterprise: its members alone lead groups. */
async function ownLeader({ me }: { readonly me: number }): Promise<NamedPerson | undefined> {
  const { result } = await inject(PeopleListService).read([
    ['membersOnly', true],
    ['_id', me],
  ]);
  const [own] = result.result.rows;
  return own && { user_profile_id: own._id, f_name: own.f_name, l_name: own.l_name };
}

export const groups = kind(group, {
  title: 'COMMON_PAGE_TITLES.GROUPS',
  base: '/groups/groups',
  paths: { list: '/groups/groups/list', create: '/groups/groups/:enterpriseId/create' },
  module: 'groups',
  logAs: 'GroupsListComponent',
  fields: {
    group_name: { label: 'GROUPS.NAME', locked: ({ record }) => !!record?.is_everyone },
    privacy_type: { label: 'COMMON_FIELDS.TYPE', pick: 0 },
    group_status: { label: 'COMMON_FIELDS.STATUS', pick: 0, required: true },
    organizer: { label: 'COMMON_FIELDS.ORGANIZER', ...leaders },
    coordinators: {
      label: 'GROUPS.COORDINATORS',
      ...leaders,
      wide: true,
      when: ({ mode, values }) => mode === 'create' || !!values.coordinators?.length,
    },
    description: { label: 'COMMON_FIELDS.DESCRIPTION', control: 'textarea', wide: true },
    is_mandatory: { label: 'COMMON_FIELDS.MANDATORY', locked: ({ record }) => !!record?.is_everyone },
    messages_broadcasting: { label: 'COMMON_FIELDS.MESSAGES_BROADCASTING' },
    group_image_path: { label: 'GROUPS.PICTURE', subject: 'group_name' },
    attributes: attributesPart('GROUP', 'groupAttributes', 'newgroupAttributes'),
  },
  actions: groupActions,
  list: {
    title: (context) => (showsOwnOnly(context) ? 'GROUPS.MY_GROUPS' : isForChat(context) ? 'CHAT.NEW_CHAT' : undefined),
    rowPage: listPageNamesEnum.GROUPS,
    columns: [
      enterprise,
      text('group_name', 'COMMON_FIELDS.GROUP'),
      fixed(text('organizer.f_name', 'COMMON_FIELDS.ORGANIZER')),
      lookup('privacy_type', 'COMMON_FIELDS.TYPE'),
      figure('count_active_members', 'GROUPS.MEMBERS'),
      fixed(text('current_status', 'GROUPS.YOU')),
      text('is_mandatory', 'COMMON_FIELDS.MANDATORY'),
      lookup('group_status', 'COMMON_FIELDS.STATUS'),
      actions(),
    ],
    cells: {
      'organizer.f_name': ({ organizer }) => inject(TextForms).changeUserNameFormat(organizer),
      current_status: standingOf,
      'actions.size': ({ count_active_members: count }) => say('GROUPS.MEMBER_COUNT', { count }),
      'actions.state': ({ group_status }) => (group_status.lookup_name === 'ACTIVE' ? '' : say('LISTS.INACTIVE')),
    },
    lines: ['group_name', ['privacy_type', 'actions.size', 'actions.state'], 'current_status'],
    picture: pictureOf,
    links: ['group_name'],
    linkTo: (one, context) =>
      opensChat(one, context) ? inject(ChatOpener).addressOf(`group/${one._id}`) : context.pathTo('view', one),
    empty: 'GROUPS.NONE_HERE',
    tabs: [
      tab('ACTIVE', 'COMMON_PAGE_TITLES.GROUPS'),
      tab('REQUESTED', 'GROUPS.REQUESTED_GROUPS'),
      tab('OTHERS', 'POSTS.OTHERS'),
    ],
    query: (context) => (showsOwnOnly(context) ? [['myProfile', true]] : []),
    fetch: ({ query }, force) => inject(GroupsService).getAll(query, force),
    live: () => inject(NotificationService).changesOf('GROUP'),
    header: {
      IMPORT: importing('groups', {
        label: 'GROUPS.IMPORT_GROUPS',
        ids: { dialog: 'groupsImportPopup', input: 'excelfile', name: 'importFile' },
      }),
      IMPORT_MEMBERS: importing('groupmembers', {
        label: 'GROUPS.IMPORT_MEMBERS',
        icon: 'users-line',
        title: 'GROUPS.MEMBERS',
        ids: { dialog: 'groupMembersImportPopup', input: 'excelfile1', name: 'importFile1' },
      }),
    },
  },
  create: { track: 'GROUPS_CREATE', start: async (context) => ({ organizer: await ownLeader(context) }) },
  edit: {
    track: 'GROUPS_EDIT',
    body: ({ values, record }) => ({
      organizerChanged: values.organizer?.user_profile_id !== record?.organizer.user_profile_id,
    }),
  },
});

/** For embedding: without the tabs, to be narrowed by a query such as `myProfile`. */
export const ownGroups = mount(groups, { base: groups.base, paths: groups.paths, list: { tabs: [], header: {} } });
