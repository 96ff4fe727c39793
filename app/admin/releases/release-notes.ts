import { releaseNote } from '../../../domain/admin/releases/release-note.ts';
import { kind } from '../../framework/kinds/kind.ts';

const form = {
  rules: [
    ({ values }: { values: { release_note?: string | null } }) =>
      values.release_note ? undefined : 'RELEASES.NOTE_MISSING',
  ],
};

/** The forms; the list is a page of its own. */
export const releaseNotes = kind(releaseNote, {
  title: 'COMMON_PAGE_TITLES.RELEASE_NOTES',
  base: '/releasenotes',
  paths: { list: '/releasenotes/list' },
  fields: {
    release_number: { label: 'COMMON_FIELDS.RELEASE_VERSION' },
    release_note: {
      label: 'RELEASES.NOTE',
      // The form's rule words what is missing.
      required: false,
      inputs: { height: '15rem', placeholder: 'Enter text here...', without: ['link'] },
    },
  },
  create: { ...form, track: 'TUTORIALS_CREATE' },
  edit: { ...form, title: ({ release_number }) => release_number },
});
