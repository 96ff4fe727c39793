import { inject } from '@angular/core';
import type { UserAttribute } from '../../../domain/admin/users/user-attribute.ts';
import { distinction, HONOURS, rank } from '../../../domain/social/alumni/honours.ts';
import { TextForms } from '../../core/texts/text-forms.ts';
import { peopleColumns } from '../../framework/columns/people.ts';
import { text } from '../../framework/columns/column.ts';
import { kind } from '../../framework/kinds/kind.ts';
import { importing } from '../../framework/lists/header-actions.ts';
import type { ListDeclaration } from '../../framework/lists/list-declaration.ts';
import type { RecordActionTable } from '../../framework/actions/record-action.ts';
import { pictureOf } from '../posts/comments/person-looks.ts';

export const IMPORT_IDS = { dialog: 'exampleModal', input: 'excelFile', name: 'excelFileName' };

const VALUE = 'attribute_values.0';

const actions: RecordActionTable<UserAttribute> = {
  PROFILE: {
    only: 'tap',
    right: ['MY_PROFILE', 'VIEW'],
    label: 'MY_PROFILE.PROFILE',
    icon: 'user',
    go: ({ user_profile }) => `/users/users/${user_profile.user_profile_id}/view`,
  },
};

/** The holders of one attribute, with its value in the last column. */
const holdersOf = (
  attribute: string,
  valueLabel: string,
  written = (value: string) => value,
): ListDeclaration<UserAttribute> => ({
  columns: [...peopleColumns.getRankersColumnHeaders()[0], text(VALUE, valueLabel)],
  cells: {
    imageName: ({ user_profile }) => inject(TextForms).changeUserNameFormat(user_profile),
    [VALUE]: ({ attribute_values: [value] }) => written(String(value)),
  },
  lines: ['imageName' as never, VALUE, ['userdata.user_role', 'userdata.status']],
  picture: ({ user_profile }) => pictureOf(user_profile),
  query: () => [['attribute_name', attribute]],
  tiles: true,
});

export const distAlumni = kind(distinction, {
  title: 'COMMON_PAGE_TITLES.DIST_ALUMNI',
  base: '/alumnifeatures/distalumni/list',
  fields: {},
  actions,
  list: {
    ...holdersOf(HONOURS.DIST_ALUMNI, 'ALUMNI.DISTINCTION'),
    track: 'DIST_ALUMNI_LIST',
    // One import serves both lists.
    empty: ({ can }) => (can(['RANKERS', 'IMPORT']) ? 'ALUMNI.IMPORT_THEM' : 'LISTS.EMPTY_HINT'),
  },
});

export const rankers = kind(rank, {
  title: 'COMMON_PAGE_TITLES.RANKERS',
  base: '/alumnifeatures/rankers/list',
  fields: {},
  actions,
  list: {
    ...holdersOf(HONOURS.RANKERS, 'ALUMNI.RANK', (place) => `#${place}`),
    track: 'RANKERS_LIST',
    header: { IMPORT: importing('userattributes', { ids: IMPORT_IDS }) },
  },
});
