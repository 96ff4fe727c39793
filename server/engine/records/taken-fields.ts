import { writableNames } from '../../../domain/records/declared-names.ts';
import type { StoredRecord } from '../../../domain/records/references.ts';
import { refuseOddNames } from '../http/odd-names.ts';
import { Refusal } from '../http/refusal.ts';
import { isGuest } from '../session/caller.ts';
import type { Work } from '../work.ts';
import { isObject } from './clean-body.ts';
import { hiddenOf } from './access.ts';
import type { AnyCollection, UploadedFile } from './collection.ts';

/** Characters of JSON. Anybody can become a guest, so guests get little room. */
const LARGEST = { guest: 8_000, other: 200_000 };
/** Keys that steer the write instead of being fields. */
const STEERING = /^(enterprise|removed_files|deleted_translation_ids|offline_\w{1,60}_id)$/;

interface Taken {
  readonly body: unknown;
  readonly files: readonly UploadedFile[];
}

/** Declared fields, and what steers the write or is laid over the stored attributes. */
function isTaken({ core, attributes = [] }: AnyCollection): (name: string) => boolean {
  const names = writableNames(core);
  for (const { changed, added } of attributes) names.add(changed).add(added);
  return (name) => names.has(name) || STEERING.test(name);
}

/**
 * What is taken of a write. Bodies are closed: forms send what they show along with what they ask, and that is dropped.
 * Nobody changes what is hidden from them: their form never held it.
 */
export async function takenOf(
  collection: AnyCollection,
  work: Work,
  by: 'right' | 'rule',
  body: unknown,
  files: readonly UploadedFile[],
  before?: StoredRecord,
): Promise<Taken> {
  if (!isObject(body)) return { body, files };
  const hidden = before ? await hiddenOf(collection, work, before) : [];
  refuseOddNames(body);
  const takes = isTaken(collection);
  const shown = Object.fromEntries(Object.entries(body).filter(([name]) => takes(name) && !hidden.includes(name)));
  return by === 'right' ? { body: shown, files } : withoutRight(collection, work, shown, files);
}

/** Of someone without the page's right: the fields and files that the collection names. */
function withoutRight(
  { access, core }: AnyCollection,
  { caller }: Work,
  body: object,
  files: readonly UploadedFile[],
): Taken {
  const named = (access?.fields ?? []).flatMap((name): string[] => {
    const spec = core.fields?.[name];
    return spec?.kind === 'lines' && spec.removed ? [name, spec.removed] : [name];
  });
  const isNamed = (path: unknown) => typeof path === 'string' && named.includes(path.split(/[./]/)[0]!);
  const kept = Object.fromEntries(Object.entries(body).filter(([name]) => named.includes(name) || STEERING.test(name)));
  if (Array.isArray(kept['removed_files'])) kept['removed_files'] = kept['removed_files'].filter(isNamed);
  if (JSON.stringify(kept).length > LARGEST[isGuest(caller) ? 'guest' : 'other'])
    throw new Refusal(413, 'The record is too large');
  const parts = Object.entries(core.fields ?? {}).flatMap(([path, spec]) =>
    spec && 'part' in spec && isNamed(path) ? [spec.part] : [],
  );
  return { body: kept, files: files.filter(({ part }) => parts.includes(part)) };
}
