import { randomBytes } from 'node:crypto';
import { copyFile, link, mkdir, open, readdir, readFile, rename, rm, stat, writeFile } from 'node:fs/promises';
import { basename, dirname, join, normalize, sep } from 'node:path';
import type { Readable } from 'node:stream';
import type { IncomingFile } from './incoming-files.ts';

/** An upload gets a second name, which takes no time: others may be waiting for the transaction that it belongs to. */
const keepUpload = ({ path }: IncomingFile, to: string) => link(path, to).catch(() => copyFile(path, to));

/** Files below one folder. No path leads out of it. */
export class FileStore {
  readonly folder: string;

  constructor(folder: string) {
    this.folder = folder;
  }

  /** The file's place on the disk, or nothing when the path steps upwards: that would leave its owner's folder. */
  locate(path: string): string | undefined {
    if (path.includes('\0') || path.split(/[/\\]/).includes('..')) return undefined;
    const full = normalize(join(this.folder, path));
    return full.startsWith(this.folder + sep) ? full : undefined;
  }

  async read(path: string): Promise<Buffer | undefined> {
    const full = this.locate(path);
    if (!full) return undefined;
    try {
      return await readFile(full);
    } catch {
      return undefined;
    }
  }

  /** To be stored once more, which takes no time however long it is. */
  async find(path: string): Promise<IncomingFile | undefined> {
    const full = this.locate(path);
    const found = full ? await stat(full).catch(() => undefined) : undefined;
    return found?.isFile() ? { path: full!, size: found.size } : undefined;
  }

  async stream(path: string): Promise<Readable | undefined> {
    const full = this.locate(path);
    const file = full ? await open(full).catch(() => undefined) : undefined;
    return file?.createReadStream();
  }

  /** Atomic: readers see the old file until the new one is complete. */
  async write(path: string, data: string | Buffer | IncomingFile): Promise<void> {
    const full = this.locate(path);
    if (!full) throw new Error(`Outside the folder: ${path}`);
    await mkdir(dirname(full), { recursive: true });
    const draft = `${full}.${randomBytes(4).toString('hex')}.part`;
    try {
      await (typeof data === 'object' && 'path' in data ? keepUpload(data, draft) : writeFile(draft, data));
      await rename(draft, full);
    } catch (error) {
      await rm(draft, { force: true });
      throw error;
    }
  }

  /** One file; never a folder. */
  async remove(path: string): Promise<void> {
    const full = this.locate(path);
    if (full) await rm(full, { force: true });
  }

  /** What a server that was killed while it wrote the file has left of it. */
  async removeDrafts(path: string): Promise<void> {
    const full = this.locate(path);
    if (!full) return;
    const all = await readdir(dirname(full)).catch(() => []);
    for (const name of all)
      if (name.startsWith(`${basename(full)}.`) && name.endsWith('.part')) await rm(join(dirname(full), name));
  }
}
