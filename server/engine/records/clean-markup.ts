import { once } from 'node:events';
import { Worker } from 'node:worker_threads';
import { HARMLESS_MARKUP } from '../../../domain/records/harmless-markup.ts';
import { Refusal } from '../http/refusal.ts';

/**
 * Processor time, so that a busy machine refuses no more than an idle one. A long letter takes a tenth of this; crafted
 * markup of 40 kB would take longer, and a megabyte of it hours.
 */
const LONGEST_MS = 3000;
const LOOK_EVERY_MS = 300;
const PLAIN_TAG = new RegExp(`^</?(${HARMLESS_MARKUP.ALLOWED_TAGS.join('|')}) ?/?>$`, 'i');

let sanitiser: Worker | undefined;
let queue: Promise<unknown> = Promise.resolve();

/** The sanitiser runs in a thread of its own, which can be stopped. It is started lazily, since that takes a second. */
async function sanitise(markup: string): Promise<string> {
  const isNew = !sanitiser;
  const worker = (sanitiser ??= new Worker(new URL('./clean-markup-worker.ts', import.meta.url)));
  worker.ref();
  const tooLong = new AbortController();
  let watch: NodeJS.Timeout | undefined;
  try {
    if (isNew) await once(worker, 'message');
    const before = await worker.cpuUsage();
    watch = setInterval(async () => {
      const { user, system } = await worker.cpuUsage(before).catch(() => ({ user: Infinity, system: 0 }));
      if ((user + system) / 1000 > LONGEST_MS) tooLong.abort();
    }, LOOK_EVERY_MS);
    worker.postMessage(markup);
    return (await once(worker, 'message', { signal: tooLong.signal }))[0] as string;
  } catch (error) {
    sanitiser = undefined;
    void worker.on('error', () => undefined).terminate();
    throw watch ? new Refusal(413, 'The markup is too complex') : error;
  } finally {
    clearInterval(watch);
    worker.unref();
  }
}

export async function cleanMarkup(markup: string): Promise<string> {
  // Most texts hold only harmless tags without attributes.
  if ((markup.match(/<[^>]*>?/g) ?? []).every((tag) => PLAIN_TAG.test(tag))) return markup;
  const cleaned = queue.then(() => sanitise(markup));
  queue = cleaned.catch(() => undefined);
  return cleaned;
}
