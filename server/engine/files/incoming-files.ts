import { randomBytes } from 'node:crypto';
import { createWriteStream } from 'node:fs';
import { mkdir, rm } from 'node:fs/promises';
import { join } from 'node:path';
import { pipeline } from 'node:stream/promises';
import { needSpaceForFiles } from '../database/disk-space.ts';

/** A file on the disk that lasts as long as its request. */
export interface IncomingFile {
  readonly path: string;
  readonly size: number;
}

/** The uploads of one request, streamed to a temporary folder. What is to stay is copied from there. */
export class IncomingFiles {
  readonly #folder: string;
  readonly #paths: string[] = [];

  constructor(folder: string) {
    this.#folder = folder;
  }

  async receive(content: AsyncIterable<Buffer>): Promise<IncomingFile> {
    const path = join(this.#folder, randomBytes(12).toString('hex'));
    this.#paths.push(path);
    await mkdir(this.#folder, { recursive: true });
    const target = createWriteStream(path);
    try {
      await pipeline(this.#whileThereIsSpace(content), target);
    } finally {
      // After an early failure the file may still be opening, and would appear after it has been discarded.
      if (!target.closed) await new Promise<void>((closed) => target.once('close', closed));
    }
    return { path, size: target.bytesWritten };
  }

  /** Many uploads may be under way, so a look at the beginning of each would not do. */
  async *#whileThereIsSpace(content: AsyncIterable<Buffer>): AsyncGenerator<Buffer> {
    for await (const chunk of content) {
      needSpaceForFiles(this.#folder);
      yield chunk;
    }
  }

  async discard(): Promise<void> {
    await Promise.all(this.#paths.map((path) => rm(path, { force: true })));
  }
}
