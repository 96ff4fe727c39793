/*
 * Declares the kind for profiles that belong to a star, on top of `starProfile`. Each hangs under
 * its star, whose `_id` is passed on as `star_id`, and that parent record also feeds `start` when
 * a profile is created. The list path carries the star as `:parentId`, while edit, view and status
 * have paths with `:id`. Status handling, reasons and picture come from `star-fields.ts`, shared
 * with the stars.
 */
import { starProfile, type StarProfile } from '../../../../domain/social/profiles/star-profile.ts';
import { star, type Star } from '../../../../domain/social/profiles/star.ts';
import { attributesPart } from '../../../framework/blocks/attributes-part.ts';
import { preferencesPart } from '../../../framework/blocks/record-parts.ts';
import type { FormContext } from '../../../framework/forms/form-context.ts';
import { phoneFields } from '../../../framework/field-groups/phone-fields.ts';
import { fromEnterprise } from '../../../framework/forms/from-enterprise.ts';
import { kind } from '../../../framework/kinds/kind.ts';
import { under } from '../../../framework/kinds/mount.ts';
import { reasonFields, starPicture, starStatus } from './star-fields.ts';

type Context = FormContext<StarProfile>;

/**
 * Fills a new profile before the form opens: preferences from the enterprise, name and picture
 * from the parent star.
 */
async function start(context: Context) {
  // Needs the star as `parent`: destructuring throws without one.
  const { full_name, star_image_path, star_image_name } = context.parent as Star;
  const preferences = await fromEnterprise<StarProfile>((one) => ({ preferences: one.preferences }))(context);
  // The picture keeps its field names, so that `body` below can tell a deleted one: `null` sends
  // `without_image: true`, an untouched path sends `false`.
  return { ...preferences, display_name: full_name, star_image_path, star_image_name };
}

/**
 * A star's first profile (`is_first`) keeps `star_id` locked, while the others leave it open. In
 * the list that column shows `full_name` instead of the id.
 */
export const starProfiles = kind(starProfile, {
  title: 'COMMON_PAGE_TITLES.STAR_PROFILES',
  recordTitle: 'COMMON_PAGE_TITLES.STAR_PROFILE',
  base: '/selvano/stars/:parentId/starprofiles',
  paths: {
    list: '/selvano/stars/:parentId/starprofiles/list',
    edit: '/selvano/stars/:id/starprofiles/edit',
    view: '/selvano/stars/:id/starprofiles/view',
    status: '/selvano/stars/:id/starprofiles/status',
  },
  parent: under(star, { key: 'star_id', values: ({ _id }) => ({ star_id: _id }) }),
  module: 'starprofile',
  fields: {
    star_id: { label: 'COMMON_PAGE_TITLES.STAR', in: ['edit', 'view'], locked: ({ record }) => !!record?.is_first },
    display_name: { label: 'COMMON_FIELDS.DISPLAY_NAME' },
    ...phoneFields<StarProfile>('', { code: 'mobile_country_code', number: 'mobile_number' }),
    email: { label: 'COMMON_FIELDS.EMAIL' },
    status: { label: 'COMMON_FIELDS.STATUS', in: ['view'] },
    ...reasonFields<StarProfile>(),
    star_image_path: { label: 'ENTERPRISES.PICTURE' },
    preferences: preferencesPart(),
    starAttributes: attributesPart('STAR_PROFILES', 'starAttributes', 'newStarAttributes'),
  },
  actions: { ACTIVATE: {}, EDIT: {}, INACTIVATE: {}, VIEW: { sheet: false } },
  list: {
    columns: 'getStarProfilesHeaders',
    cells: { star_id: ({ full_name }) => full_name },
    lines: ['display_name', 'email', ['mobile_number', 'status']],
    picture: starPicture,
    links: ['display_name'],
    track: 'STAR_PROFILES_LIST',
  },
  create: {
    track: 'STAR_PROFILES_CREATE',
    start,
    // The server gives it the star's picture, unless that was deleted here.
    body: ({ values }) => ({ without_image: values.star_image_path === null }),
  },
  edit: { track: 'STAR_PROFILES_EDIT', title: ({ display_name }) => display_name },
  view: { track: 'STAR_PROFILES_VIEW' },
  status: starStatus,
});
