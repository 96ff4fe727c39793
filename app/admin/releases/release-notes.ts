import { releaseNote } from '../../../domain/admin/releases/release-note.ts';
import { kind } from '../../framework/kinds/kind.ts';

/** The forms; the list is a page of its own. */
export const releaseNotes = kind(releaseNote, {
  title: 'COMMON_PAGE_TITLES.RELEASE_NOTES',
  base: '/releasenotes',
  paths: { list: '/releasenotes/list' },
  fields: {
    release_number: { label: 'COMMON_FIELDS.RELEASE_VERSION' },
    release_note: {
      label: 'RELEASES.NOTE',
      inputs: { height: '15rem', placeholder: 'RICH_TEXT.ENTER', without: ['link'] },
    },
  },
  create: { track: 'TUTORIALS_CREATE' },
  edit: { title: ({ release_number }) => release_number },
});
