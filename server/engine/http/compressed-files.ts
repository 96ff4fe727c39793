import { statSync } from 'node:fs';
import { readFile } from 'node:fs/promises';
import { promisify } from 'node:util';
import { gzip } from 'node:zlib';

const compress = promisify(gzip);
const MOST_BYTES = 64_000_000;

interface Compressed {
  readonly etag: string;
  readonly data: Promise<Buffer>;
}

/** Everybody loads the same published files at each start: they are read and compressed once for each change. */
export class CompressedFiles {
  readonly #known = new Map<string, Compressed>();
  #bytes = 0;

  /** `file` is its place on the disk, never what a visitor has sent. */
  find(file: string): Compressed | undefined {
    const found = statSync(file, { throwIfNoEntry: false });
    if (!found) return undefined;
    const etag = `"${found.ino}-${found.mtimeMs}-${found.size}"`;
    const known = this.#known.get(file);
    if (known?.etag === etag) return known;
    const data = readFile(file).then((text) => compress(text));
    data.then(
      ({ length }) => this.#count(length),
      () => this.#known.delete(file),
    );
    const added = { etag, data };
    this.#known.set(file, added);
    return added;
  }

  #count(bytes: number): void {
    this.#bytes += bytes;
    if (this.#bytes <= MOST_BYTES) return;
    this.#known.clear();
    this.#bytes = 0;
  }
}
