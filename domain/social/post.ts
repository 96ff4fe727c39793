import { flag, image, lookup, text } from '../records/fields.ts';
import { core } from '../records/record-core.ts';
import type { LookupRef, TenantRecord } from '../records/references.ts';

/** What someone shares with others: a text, a picture, a film or a recording. */
export interface Post extends TenantRecord {
  post_text: string;
  /** "TEXT", "IMAGE", "VIDEO", "AUDIO" or "OTHER". */
  post_type: LookupRef;
  post_file_path: string;
  post_file_name: string;
  /** The still picture of a film, below the asset base. */
  post_file_thumbnail_path?: string;
  /** The post that this one shares. */
  parent_post_id?: number | '';
  /** Drafts are not. */
  is_published: boolean;
  publish_datetime?: string;
  /** The media have been put away; the text stays. */
  is_archive?: boolean;
}

export const post = core<Post>({
  path: 'posts',
  display: 'post_text',
  page: 'POST',
  json: 'postsData',
  fields: {
    post_text: text({ max: 5000 }),
    post_type: lookup('DOCUMENT_TYPES'),
    post_file_path: image('postImage', 'post_file_name'),
    is_published: flag(),
  },
  indexed: ['publish_datetime'],
});
