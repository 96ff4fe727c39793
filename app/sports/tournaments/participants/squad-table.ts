import { inject } from '@angular/core';
import type { PageKind } from '../../../../domain/constants/pages.ts';
import { isCoach, starIdOf, type SquadMember } from '../../../../domain/sports/teams/squad-member.ts';
import { starsOffered, userTypeProposed, userTypesOffered } from '../../../../domain/sports/tournaments/star-choice.ts';
import { MenuNavigation } from '../../../core/navigation/menu-navigation.ts';
import { RightsService } from '../../../core/rights/rights-service.ts';
import { TextForms } from '../../../core/texts/text-forms.ts';
import type { FormContext, Mode } from '../../../framework/forms/form-context.ts';
import { lineTable } from '../../../framework/lines/lines-declaration.ts';
import {
  chosenPicture,
  getStarRoles,
  squadPhoneLines,
  starName,
  starPicture,
  whoIsOffered,
} from '../../teams/squad-lines.ts';

interface SquadSource<T> {
  /** The page whose rights decide what may be done with a line. */
  readonly page: PageKind;
  /** Those to choose from, for the record as it is being filled in. Runs where `inject()` works. */
  readonly members: (record: T) => Promise<readonly SquadMember[]>;
  /** The player role is typed; otherwise it is the one that the member has in the team. */
  readonly asksRole?: boolean;
  /** The text that says who is offered, for whoever misses somebody. */
  readonly offered?: string;
}

const dialog = { dialog: 'teamMembersModal' };

/** In the coach's address the id stands for the sport too, since a line knows none. */
function starPath(member: SquadMember): string | undefined {
  const id = starIdOf(member);
  const [page, path] = isCoach(member)
    ? (['COACHES', `/coachview/view/${id}/${id}`] as const)
    : (['ATHLETES', `/omberlay/omberlay/player-view/${id}`] as const);
  return inject(RightsService).can(page, 'VIEW') && inject(MenuNavigation).leads(path) ? path : undefined;
}

/** A squad that is chosen from a team's members: by role, then by user type, then by name. */
export function squadTable<T extends { stars: SquadMember[] }>(
  { page, members, asksRole, offered }: SquadSource<T>,
  mode: Mode,
) {
  const membersFor = ({ parent }: FormContext<SquadMember>) => members(parent as unknown as T);
  return lineTable<SquadMember, T>({
    label: 'COMMON_PAGE_TITLES.TEAM_MEMBERS',
    name: 'SPORT_PAGES.MEMBER',
    ids: { ADD: dialog, EDIT: dialog, DELETE: dialog, VIEW: dialog },
    columns: [
      'user_role',
      'user_type_id',
      'star_profile_id',
      ...(asksRole ? (['player_role'] as const) : []),
      'is_active',
    ],
    phone: (text) => squadPhoneLines(text).map((line) => (mode === 'edit' ? line : line.replace(/;(?=\S)/, '; '))),
    picture: starPicture,
    // Most lines have the role and the type of the one before.
    start({ values }) {
      const last = (values as Partial<T>).stars?.at(-1);
      if (!last) return {};
      const { user_role, user_type_id, user_type_name, user_type_display_name } = last;
      return { user_role, user_type_id, user_type_name, user_type_display_name };
    },
    switches: 'is_active',
    sheet: true,
    may: (action) => action === 'ADD' || inject(RightsService).can(page, action),
    ...(mode === 'view' && {
      link: {
        label: (member) => (isCoach(member) ? 'TOURNAMENTS.VIEW_COACH' : 'COMMON_BUTTONS.BUTTON_TEAM_VIEW'),
        column: 'star_profile_id',
        to: starPath,
      },
    }),
    fields: {
      user_role: {
        label: 'COMMON_PAGE_TITLES.USER_ROLE',
        options: getStarRoles,
        pick: 0,
        clears: ['user_type_id', 'star_profile_id'],
        changed: async (context) => userTypeProposed(await membersFor(context), context.values),
      },
      user_type_id: {
        label: 'USERS.USER_TYPE',
        control: 'select',
        options: async (context) => userTypesOffered(await membersFor(context), context.values),
        dependsOn: ['user_role'],
        clears: ['star_profile_id'],
      },
      star_profile_id: {
        label: 'COMMON_PAGE_TITLES.STAR',
        async options(context) {
          const names = inject(TextForms);
          return starsOffered(await membersFor(context), context.values).map((member) => ({
            ...member,
            ID: starIdOf(member),
            NAME: starName(member, names),
          }));
        },
        dependsOn: ['user_role', 'user_type_id'],
        view: { text: ({ values }) => starName(values as SquadMember) },
        changed({ chosen }) {
          const member = chosen<SquadMember>('star_profile_id');
          return { player_role: member?.player_role, ...chosenPicture(member) };
        },
      },
      ...(asksRole && { player_role: { label: 'COMMON_PAGE_TITLES.PLAYER_ROLE' } }),
      is_active: { label: 'COMMON_FIELDS.ENABLED' },
      ...(offered && { $offered: whoIsOffered<SquadMember>(offered) }),
    },
  });
}
