/*
 * Declares the pages on which the selected enterprise keeps its settings of one sport, and the
 * routes that lead to them. The addresses carry the sport's id, not that of the settings, so the
 * resolvers first look the record up by enterprise and sport. The form opens for editing or for
 * creating depending on what they find, while the view turns back to the list if there is nothing
 * to show. The form itself consists of the sport's portrait, a table of top players and the social
 * media scripts.
 */
import { inject } from '@angular/core';
import { RedirectCommand, Router, type ActivatedRouteSnapshot, type ResolveFn, type Route } from '@angular/router';
import { sport, type Sport } from '../../../domain/sports/teams/sport.ts';
import { sportsManager, type SportsManager, type TopPlayer } from '../../../domain/sports/teams/sports-manager.ts';
import type { StarCard } from '../../../domain/sports/teams/squad-member.ts';
import { UiUtilsService } from '../../core/notices/ui-utils.ts';
import { RecordLookups } from '../../core/records/record-lookups.ts';
import { Collections } from '../../core/rest/collections.ts';
import type { FormContext, Hook } from '../../framework/forms/form-context.ts';
import { kind } from '../../framework/kinds/kind.ts';
import { loadParent } from '../../framework/kinds/load-parent.ts';
import { mount, under } from '../../framework/kinds/mount.ts';
import { pageRoute } from '../../framework/kinds/record-routes.ts';
import { lineTable } from '../../framework/lines/lines-declaration.ts';
import { pictureAt, sportPicture } from './pictures.ts';
import type { Portrait } from './portrait-field.component.ts';
import { socialScripts } from './social-script-fields.ts';
import { chosenPicture, starName, starPicture } from './squad-lines.ts';

/**
 * Makes a field that only displays: the hook passed as `of` supplies the picture and name, and the
 * component is imported once the control is asked for.
 */
const portrait = <T>(label: string, of: Hook<Portrait | undefined, T>) =>
  ({
    label,
    control: () => import('./portrait-field.component.ts').then((file) => file.PortraitFieldComponent),
    inputs: { of },
    readsItself: true,
    wide: true,
  }) as const;

/**
 * Portrait of the player in the dialog. Until somebody is chosen it is undefined, which hides the
 * field.
 */
function playerPortrait({ values, chosen }: FormContext<TopPlayer>): Portrait | undefined {
  const stored = values.user_profile_id;
  if (!stored) return undefined;
  // A stored player carries the whole card, while a freshly picked one is just an id whose card
  // has to come from `chosen`. If that has no card either, the portrait keeps its name and goes
  // without a picture.
  const card = typeof stored === 'object' ? stored : chosen<StarCard>('user_profile_id');
  const picture = pictureAt(card?.user_image_path, card?.user_image_name);
  return { name: `${values.f_name} ${values.l_name}`, picture };
}

/**
 * The squad helpers look for the star under star_profile_id, whereas a top player has it under
 * user_profile_id. This copy lets both share starName and starPicture.
 */
const asStar = (player: TopPlayer) => ({ ...player, star_profile_id: player.user_profile_id });

const dialog = { dialog: 'topPlayersModal' };

/** The acting enterprise's settings of one sport. Its addresses name the sport. */
const managers = kind(sportsManager, {
  title: 'COMMON_PAGE_TITLES.SPORTS_MANAGER',
  base: '/sports/sportsmanager',
  paths: {
    list: '/sports/sportsmanager/list',
    create: '/sports/sports/:parentId/managesports',
    edit: '/sports/sports/:parentId/managesports',
    view: '/sports/sportsmanager/:parentId/view',
  },
  parent: under(sport, { key: 'sport_id', values: ({ _id }) => ({ sport_id: _id }), name: () => '' }),
  module: 'sports',
  logAs: 'SportsManagerComponent',
  fields: {
    $sport: portrait<SportsManager>('COMMON_PAGE_TITLES.SPORT', ({ parent }) => {
      // For this field the parent is the sport the page is mounted under. Inside the top players'
      // dialog below, the parent is the settings record.
      const { _id: id, display_name: name, sport_image } = parent as Sport;
      return { id, name, picture: sportPicture({ sport_image }) };
    }),
    top_players: lineTable<TopPlayer, SportsManager>({
      label: 'COMMON_PAGE_TITLES.TOP_PLAYERS',
      name: 'COMMON_PAGE_TITLES.TOP_PLAYER',
      ids: { ADD: dialog, DELETE: dialog },
      editable: false,
      columns: ['user_profile_id'],
      phone: (text) => [text('user_profile_id')],
      picture: (player) => starPicture(asStar(player)),
      sheet: true,
      fields: {
        user_profile_id: {
          label: 'COMMON_PAGE_TITLES.TOP_PLAYER',
          // Offers athletes of this sport only. The sport's id is read from sport_id, since the
          // parent's own _id is that of the settings.
          query: ({ parent }) => [
            ['sports.sport_id', (parent as SportsManager).sport_id],
            ['user_types.user_type_name', 'ATHLETES'],
          ],
          view: { text: ({ values }) => starName(asStar(values as TopPlayer)) },
          // Takes the image path and name over from the chosen card, so that the new line has a
          // picture before it has been saved and read back.
          changed: ({ chosen }) => chosenPicture(chosen<StarCard>('user_profile_id')),
        },
        $picture: { ...portrait('ENTERPRISES.PICTURE', playerPortrait), in: ['create', 'edit'] },
      },
    }),
    social_medias: { ...socialScripts({ lowerCase: true }), in: ['create', 'edit', 'view'] },
  },
  create: { track: 'TEAM_EDIT' },
  edit: { track: 'TEAM_EDIT', title: ({ sport }) => sport!.display_name },
  view: { track: 'TEAM_VIEW', title: ({ sport }) => sport!.display_name },
});

/**
 * The same kind with the same addresses, mounted again to carry the title of the sports pages; the
 * view route below uses it.
 */
const viewed = mount(managers, { base: managers.base, paths: managers.paths, title: 'COMMON_PAGE_TITLES.SPORTS' });

/**
 * Finds the selected enterprise's settings of the sport named in the address, or undefined if it
 * has none. Both inject calls come before the await, so the function has to be called while an
 * injection context is active.
 */
async function getSportManager({ params }: ActivatedRouteSnapshot): Promise<SportsManager | undefined> {
  const { rows } = await inject(Collections)
    .of(sportsManager)
    .list([
      ['enterprise.enterprise_id', inject(RecordLookups).getSelcetedEnterpriseObj().enterprise_id],
      ['sport_id', params['parentId'] as string],
    ]);
  return rows[0];
}

/** Without its owner, so that the page acts in the selected enterprise. */
const parent: ResolveFn<unknown> = async (route, state) => {
  const found = await loadParent(route, state);
  // A redirect must be passed on as it is: spreading it would yield a plain object that the router
  // no longer recognises as a command.
  return found instanceof RedirectCommand ? found : { ...found, enterprise: undefined };
};

/** An enterprise that has no settings of the sport yet gets them with the first save. */
const formRoute = (path: string): Route => ({
  ...pageRoute(managers, 'edit', path),
  resolve: {
    parent,
    // The id and the mode have to agree, so both rest on the same lookup. A record with _id 12
    // gives 12 and 'edit'; no record gives undefined and 'create'.
    id: async (route: ActivatedRouteSnapshot) => (await getSportManager(route))?._id,
    mode: async (route: ActivatedRouteSnapshot) => ((await getSportManager(route)) ? 'edit' : 'create'),
  },
});

const existingId: ResolveFn<number> = async (route) => {
  // Fetched before the await, because inject fails once the function has been suspended.
  const [router, notices] = [inject(Router), inject(UiUtilsService)];
  const found = await getSportManager(route);
  if (found) return found._id;
  // A view can't create settings as the form does, so the user is told and sent to the list
  // instead.
  notices.displayWarningMessage('SPORT_PAGES.NOT_TAKEN_UP');
  return new RedirectCommand(router.parseUrl('/sports/sportsmanager/list'));
};

/**
 * Both managesports addresses open the same form. Each route's resolve object replaces the page
 * route's own as a whole, so whatever the page needs resolved has to be named in it.
 */
export const sportsManagerRoutes: Route[] = [
  formRoute('/sports/sports/:parentId/managesports'),
  formRoute('/sports/sportsmanager/:parentId/managesports'),
  { ...pageRoute(viewed, 'view'), resolve: { parent, id: existingId } },
];
