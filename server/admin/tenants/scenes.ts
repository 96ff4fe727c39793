import { readFile } from 'node:fs/promises';
import { join } from 'node:path';
import type { AnyCore } from '../../../domain/records/record-core.ts';
import { fileSpecs, keepFile } from '../../engine/files/stored-files.ts';
import type { Work } from '../../engine/work.ts';
import type { DemoEnterprise } from './demo-enterprises.ts';

export type Scene =
  | 'books'
  | 'calendar'
  | 'fair'
  | 'map'
  | 'match'
  | 'people'
  | 'phone'
  | 'quay'
  | 'track'
  | 'trophy'
  | 'workshop';

/** The colour in which the scenes are drawn; every enterprise shows them in its own. */
const DRAWN_IN = /#1d4e89/g;

/** Stores a scene for the first file field of a record kind. */
export async function keepScene(work: Work, core: AnyCore, { id, colour }: DemoEnterprise, scene: Scene) {
  const drawing = await readFile(join(import.meta.dirname, 'pictures', 'scenes', `${scene}.svg`), 'utf8');
  return keepFile(work, core, fileSpecs(core)[0]![1], id, Buffer.from(drawing.replace(DRAWN_IN, colour)), 'svg');
}

/** What the demo enterprises tell about themselves depends on what they are. */
export const storyOf = <T>({ id, type }: DemoEnterprise, stories: { school: T; company: T; platform: T }): T =>
  id === 0 ? stories.platform : type === 'SCHOOLS' ? stories.school : stories.company;
