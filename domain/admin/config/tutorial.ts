import { file, flag, text } from '../../records/fields.ts';
import { core } from '../../records/record-core.ts';
import type { TenantRecord } from '../../records/references.ts';

/** A picture, a video or a document that shows how something is done. */
export interface Tutorial extends TenantRecord {
  tutorial_name: string;
  version: string;
  description: string;
  is_enabled: boolean;
  tutorial_file_path: string;
  tutorial_file_name: string;
}

export const tutorial = core<Tutorial>({
  path: 'tutorials',
  display: 'tutorial_name',
  search: ['tutorial_name', 'description'],
  page: 'TUTORIALS',
  json: 'TutorialData',
  fields: {
    tutorial_name: text({ required: true, max: 120 }),
    version: text({ required: true, max: 20 }),
    description: text({ required: true, max: 2000 }),
    is_enabled: flag(true),
    tutorial_file_path: file('tutorialImage', 'tutorial_file_name', { required: true }),
  },
  indexed: ['tutorial_name'],
});

/** The roles that may use the rights CREATE and EDIT of tutorials. */
export const keepsTutorials = (role: string): boolean => ['SUB_ADMIN', 'ADMIN', 'ENTERPRISE_ADMIN'].includes(role);

const PICTURES = ['jpg', 'jpeg', 'gif', 'bmp', 'png'];
const VIDEOS = ['mp4', '3gp', '3gpp'];

/** By the second half of a media type, or by a stored file's ending. A PDF is taken only for a new tutorial. */
export const isTutorialFile = (kind: string, isNew: boolean): boolean =>
  [...PICTURES, ...VIDEOS, ...(isNew ? ['pdf'] : [])].includes(kind);

export const endingOf = (fileName: string): string => fileName.slice(fileName.lastIndexOf('.') + 1).toLowerCase();

export function playedAs({ tutorial_file_name }: Pick<Tutorial, 'tutorial_file_name'>): 'IMAGE' | 'VIDEO' | 'PDF' {
  const ending = endingOf(tutorial_file_name);
  return ending === 'pdf' ? 'PDF' : [...PICTURES, 'svg'].includes(ending) ? 'IMAGE' : 'VIDEO';
}
