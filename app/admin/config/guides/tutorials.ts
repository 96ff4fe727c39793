import { inject } from '@angular/core';
import {
  endingOf,
  isTutorialFile,
  keepsTutorials,
  type Tutorial,
  tutorial,
} from '../../../../domain/admin/config/tutorial.ts';
import { RightsService } from '../../../core/rights/rights-service.ts';
import type { FormContext } from '../../../framework/forms/form-context.ts';
import { kind, type PageContext } from '../../../framework/kinds/kind.ts';

type Context = FormContext<Tutorial>;

const keeperWith =
  (right: 'CREATE' | 'EDIT') =>
  ({ role, can }: PageContext<Tutorial>) =>
    keepsTutorials(role) && can(right);

const hasFile = ({ values }: Context) =>
  values.tutorial_file_path ? undefined : 'COMMON_VALIDATION_MESSAGES.VALID_FILE_SELECT';

function isPlayable({ values, mode }: Context): string | undefined {
  const file: unknown = values.tutorial_file_path;
  const isTaken = !(file instanceof File) || isTutorialFile(file.type.split('/').at(-1)!, mode === 'create');
  return isTaken ? undefined : 'COMMON_VALIDATION_MESSAGES.VALID_FILETYPE';
}

const play = {
  right: () => inject(RightsService).page('TUTORIALS'),
  go: ({ _id }: Tutorial) => `/tutorials/${_id}/play`,
};

export const tutorials = kind(tutorial, {
  title: 'COMMON_PAGE_TITLES.TUTORIALS',
  recordTitle: 'CONFIG_OPTIONS.TUTORIAL_NAME',
  base: '/tutorials',
  paths: { list: '/tutorials/list' },
  fields: {
    'enterprise.short_name': { label: 'COMMON_PAGE_TITLES.ENTERPRISE', in: ['view'] },
    tutorial_name: { label: 'CONFIG_OPTIONS.TUTORIAL_NAME' },
    version: { label: 'ABOUT_US.VERSION' },
    is_enabled: { label: 'COMMON_FIELDS.ENABLED' },
    tutorial_file_name: {
      label: 'CONFIG_OPTIONS.TUTORIAL_FILE',
      in: ['view'],
      view: { text: ({ values }) => endingOf(values.tutorial_file_name ?? '').toUpperCase() },
    },
    description: { label: 'COMMON_FIELDS.DESCRIPTION' },
    // The form's own checks word what is wrong with the file.
    tutorial_file_path: {
      label: 'COMMON_VALIDATION_MESSAGES.VALID_SELECT_TUTORIAL_FILE',
      required: false,
      wide: true,
      in: ['create', 'edit'],
    },
  },
  actions: {
    EDIT: { right: keeperWith('EDIT') },
    PLAY: { ...play, view: true },
    VIEW: {},
    OPEN: { ...play, only: 'tap' },
    BACK: { label: 'COMMON_BUTTONS.BUTTON_CLOSE' },
  },
  list: {
    columns: 'getTutorials',
    lines: ['enterprise.enterprise_name', 'tutorial_name', 'version'],
    create: keeperWith('CREATE'),
    rowPage: 'Tutorials',
    empty: 'CONFIG_OPTIONS.NO_TUTORIALS',
    track: 'TUTORIALCONFIG_LIST',
  },
  create: {
    track: 'TUTORIALCONFIG_CREATE',
    order: ['tutorial_name', 'version', hasFile, 'description', isPlayable],
    exit: 'list',
  },
  edit: {
    title: ({ tutorial_name }) => tutorial_name,
    order: ['tutorial_name', 'version', 'description', hasFile, isPlayable],
  },
  view: { track: 'TUTORIALCONFIG_VIEW' },
});
