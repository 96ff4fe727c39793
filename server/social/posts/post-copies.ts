import { post, type Post } from '../../../domain/social/posts/post.ts';
import { dropFile, filesIn, fileSpecs, keepFile } from '../../engine/files/stored-files.ts';
import { dropFiles } from '../../engine/records/uploads.ts';
import type { Work } from '../../engine/work.ts';
import { announceChange } from './post-rooms.ts';

const COPIED = [
  'post_text',
  'post_type',
  'post_file_label',
  'post_file_ratio',
  'tagged_users',
  'parent_post_id',
  'is_published',
  'publish_datetime',
  'updatedTime',
  'edited',
  'edited_at',
] as const;

async function copiedFiles(work: Work, original: Post, enterpriseId: number, copy?: Post): Promise<object> {
  const places: Record<string, string> = {};
  for (const [path, spec] of fileSpecs(post)) {
    for (const place of filesIn(copy, path, spec)) dropFile(work, post, enterpriseId, place);
    const [source] = filesIn(original, path, spec);
    const data = source && (await work.server.privateFiles.find(`${source.folder}/${source.file}`));
    const kept = data && (await keepFile(work, post, spec, enterpriseId, data, source.file.split('.').pop()!));
    Object.assign(places, { [path]: kept?.folder ?? '', [spec.name]: kept?.file ?? '' });
  }
  return places;
}

/**
 * People read only their own enterprise's records, so a post to the groups of other enterprises has a copy in each,
 * with its own comments and moderators. This makes the copies follow the post; without `original` they go.
 */
export async function keepCopies(work: Work, id: number, original?: Post): Promise<void> {
  const abroad = original?.is_published
    ? original.groups.filter(({ enterprise }) => enterprise.enterprise_id !== original.enterprise.enterprise_id)
    : [];
  const wanted = Map.groupBy(abroad, ({ enterprise }) => enterprise.enterprise_id);
  const enterpriseIds = [...(await work.server.enterpriseNames()).keys()];
  const copies = await work.records.find(post, {
    all: [
      { path: 'enterprise.enterprise_id', is: enterpriseIds },
      { path: 'copy_of', is: id },
    ],
  });
  for (const copy of copies.filter(({ enterprise }) => !wanted.has(enterprise.enterprise_id))) {
    await work.records.remove(post, copy._id);
    dropFiles(post, copy, work);
    for (const other of work.server.areas.all('collection'))
      await other.otherRemoved?.({ record: copy, core: post, work });
    await announceChange(work, copy);
  }
  for (const [enterpriseId, groups] of wanted) {
    const copy = copies.find(({ enterprise }) => enterprise.enterprise_id === enterpriseId);
    const content = {
      ...Object.fromEntries(COPIED.map((field) => [field, original![field]])),
      ...(await copiedFiles(work, original!, enterpriseId, copy)),
      groups,
    };
    const stored = copy
      ? await work.records.update(post, copy._id, content)
      : await work.records.insert(post, { ...content, enterprise: groups[0]!.enterprise, copy_of: id });
    await announceChange(work, copy, stored);
  }
}
