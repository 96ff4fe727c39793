/*
 * Declares the list, create, edit and view pages for onboarding slides. A slide has no title of
 * its own, so its description supplies the page title and the text in the list. Create and edit
 * run the same ordered checks, and creation first asks for the enterprise's slides to find the
 * next place.
 */
import { inject } from '@angular/core';
import { type OnboardingScreen, onboardingScreen } from '../../../../domain/admin/config/onboarding-screen.ts';
import { excerptOf, openingOf } from '../../../core/markup/excerpt.ts';
import { Collections } from '../../../core/rest/collections.ts';
import { enterpriseLink } from '../../../framework/columns/enterprise-link.ts';
import type { FormContext } from '../../../framework/forms/form-context.ts';
import { kind } from '../../../framework/kinds/kind.ts';
import { translationTable } from '../../../framework/lines/translations.ts';

type Context = FormContext<OnboardingScreen>;

/**
 * A check returns undefined when it passes and the key of its message when it fails.
 */
const hasPicture = ({ values }: Context) =>
  values.onboard_image_path ? undefined : 'COMMON_VALIDATION_MESSAGES.VALID_PLEASE_SELECT_AN_IMAGE';
const hasText = ({ values }: Context) => (values.description ? undefined : 'CONFIG_OPTIONS.DESCRIPTION_MISSING');

/** A new slide comes last. */
async function nextPlace({ enterprise }: Context): Promise<Partial<OnboardingScreen>> {
  // Only the slides of the form's enterprise count, so the sequence runs separately for each
  // enterprise.
  const { rows } = await inject(Collections)
    .of(onboardingScreen)
    .list([['enterprise.enterprise_id', enterprise.enterprise_id]]);
  // Places 1, 2 and 4 give 5, so gaps are not filled. Without slides the 0 makes the first place
  // 1.
  return { display_sequence: Math.max(0, ...rows.map(({ display_sequence }) => Number(display_sequence))) + 1 };
}

const title = ({ description }: OnboardingScreen) => openingOf(description);
/**
 * Picture, place, then text. The two functions take over from the required marks switched off in
 * the fields below.
 */
const order = [hasPicture, 'display_sequence', hasText] as const;

export const onboardingScreens = kind(onboardingScreen, {
  title: 'COMMON_PAGE_TITLES.ONBOARDING_SCREEN_SETTINGS',
  base: '/configoptions/onboarding',
  paths: { list: '/configoptions/onboarding/list' },
  module: 'onboarding',
  fields: {
    // The form's own checks word what is missing.
    onboard_image_path: {
      label: 'CONFIG_OPTIONS.SLIDE_PICTURE',
      frame: 'free',
      required: false,
      subject: undefined,
      wide: true,
    },
    display_sequence: { label: 'COMMON_FIELDS.DISPLAY_SEQUENCE' },
    is_enabled: { label: 'COMMON_FIELDS.ENABLED' },
    description: { label: 'COMMON_FIELDS.DESCRIPTION', required: false },
    language_translations: translationTable('onboardscreens'),
  },
  actions: { EDIT: {}, VIEW: {} },
  list: {
    columns: 'getOnboardingScreens',
    cells: {
      'enterprise.short_name': enterpriseLink,
      // The picture's columns show the beginning of the description in place of a file path.
      onboard_image_path: ({ description }) => excerptOf(description),
      imageName: ({ description }) => excerptOf(description),
    },
    lines: ['enterprise.enterprise_name', 'onboard_image_path', 'display_sequence'],
    // The path is a folder, so the file name is added after a slash.
    picture: ({ onboard_image_path, onboard_image_name }) => `${onboard_image_path}/${onboard_image_name}`,
    track: 'ONBOARDING_SETTINGS_LIST',
  },
  create: { track: 'ONBOARDING_SETTINGS_CREATE', start: nextPlace, order, exit: 'list' },
  edit: { track: 'ONBOARDING_SETTINGS_EDIT', title, order },
  view: { track: 'ONBOARDING_SETTINGS_VIEW', title },
});
