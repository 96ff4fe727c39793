/*
 * Declares the kind for stars, whose form joins the person (`star`) with a profile
 * (`starProfile`). The dotted field names reach into these two halves, whereas the list lines and
 * the edit title read flat names such as `full_name`. Creating starts from the enterprise's
 * preferences, placed under `starProfile` to match the form's `starProfile.preferences` field.
 * Status handling, reasons and picture come from `star-fields.ts`, shared with the star profiles.
 */
import { inject } from '@angular/core';
import { star, type StarWithProfile } from '../../../../domain/social/profiles/star.ts';
import { LoggerService } from '../../../core/logger.ts';
import type { RecordAction } from '../../../framework/actions/record-action.ts';
import { attributesPart } from '../../../framework/blocks/attributes-part.ts';
import { preferencesPart } from '../../../framework/blocks/record-parts.ts';
import { phoneFields } from '../../../framework/field-groups/phone-fields.ts';
import { fromEnterprise } from '../../../framework/forms/from-enterprise.ts';
import { kind } from '../../../framework/kinds/kind.ts';
import { reasonFields, starPicture, starStatus } from './star-fields.ts';

/** The status is the first profile's too, so the phone's sheet asks for the right on both pages. */
const switching = (right: 'ACTIVATE' | 'INACTIVATE'): RecordAction<StarWithProfile> => ({
  sheet: { right: ({ can }) => can(right) && can(['STAR_PROFILES', right]) },
});

/**
 * Returns the hook instead of logging at once: `inject` would throw while this module loads, so
 * the logger is fetched when the hook runs.
 */
const logSaved = (page: string, operation: string) => () =>
  inject(LoggerService).setLoggerInfo(1, page, operation, 'Data fetched successfully');

/**
 * Status and gender are set while creating and fixed in editing, and preferences are part of the
 * create form only. `max` is a function, so the latest date of birth is taken at the time of
 * asking, not when the module loads.
 */
export const stars = kind(star, {
  title: 'COMMON_PAGE_TITLES.STARS',
  recordTitle: 'COMMON_PAGE_TITLES.STAR',
  base: '/selvano/stars',
  paths: { list: '/selvano/stars/list', status: '/selvano/stars/:id/view/status' },
  module: 'stars',
  fields: {
    'star.f_name': { label: 'COMMON_FIELDS.FIRST_NAME' },
    'star.l_name': { label: 'COMMON_FIELDS.LAST_NAME' },
    'star.popular_name': { label: 'COMMON_FIELDS.POPULAR_NAME' },
    'star.gender': { label: 'REGISTRATION.GENDER', fixed: ['edit'] },
    'starProfile.status': { label: 'COMMON_FIELDS.STATUS', pick: 0, required: true, fixed: ['edit'] },
    ...reasonFields<StarWithProfile>(),
    'star.date_of_birth': { label: 'REGISTRATION.DATE_OF_BIRTH', max: () => new Date() },
    'starProfile.email': { label: 'COMMON_FIELDS.EMAIL' },
    ...phoneFields<StarWithProfile>('starProfile', { code: 'mobile_country_code', number: 'mobile_number' }),
    star_image_path: { label: 'ENTERPRISES.PICTURE' },
    'starProfile.preferences': { ...preferencesPart(), in: ['create'] },
    'starProfile.starAttributes': attributesPart(
      'STAR',
      'starProfile.editedStarAttributes',
      'starProfile.starAttributes',
    ),
  },
  actions: { ACTIVATE: switching('ACTIVATE'), EDIT: {}, INACTIVATE: switching('INACTIVATE'), VIEW: {} },
  list: {
    columns: 'getStarsColumnHeaders',
    lines: ['full_name', ['popular_name', 'status']],
    picture: starPicture,
    links: ['full_name'],
    tiles: true,
    track: 'STAR_LIST',
  },
  create: {
    track: 'STAR_CREATE',
    start: fromEnterprise(({ preferences }) => ({ starProfile: { preferences } })),
    order: ['starProfile.mobile_number'],
    saved: logSaved('StarCreateComponent', 'createRecord'),
  },
  edit: {
    track: 'STAR_EDIT',
    // `f_name` A and `l_name` B give `B, A`.
    title: ({ f_name, l_name }) => `${l_name}, ${f_name}`,
    saved: logSaved('StarEditComponent', 'updateRecord'),
  },
  view: { track: 'STAR_VIEW' },
  status: starStatus,
});
