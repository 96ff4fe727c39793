import { AsyncLocalStorage } from 'node:async_hooks';
import { HARMLESS_MARKUP } from '../../../domain/records/harmless-markup.ts';
import { Refusal } from '../http/refusal.ts';
import { LimitedThreads, TaskFailed } from '../threads/limited-threads.ts';

/** For all texts of a request. A long letter takes a tenth of the time; a megabyte of crafted markup would take hours. */
const MOST = { tags: 20_000, ms: 2000 };
/** Texts that take a moment, however they are crafted, never wait for longer ones. */
const SHORT = { tags: 300, characters: 20_000 };
const PLAIN_TAG = new RegExp(`^</?(${HARMLESS_MARKUP.ALLOWED_TAGS.join('|')}) ?/?>$`, 'i');

const sanitiser = (threads: number) =>
  new LimitedThreads<readonly string[], string[]>(new URL('./clean-markup-worker.ts', import.meta.url), {
    threads,
    longestMs: MOST.ms,
    memoryMb: 160,
  });
const forShort = sanitiser(1);
const forLong = sanitiser(3);

const tooComplex = (cause?: Error) => new Refusal(413, 'The markup is too complex', {}, { cause });

function tagsOf(markup: string): { readonly count: number; readonly arePlain: boolean } {
  let count = 0;
  let arePlain = true;
  for (const [tag] of markup.matchAll(/<[^>]*>?/g)) {
    if (++count > MOST.tags) throw tooComplex();
    arePlain &&= PLAIN_TAG.test(tag);
  }
  return { count, arePlain };
}

async function sanitise(texts: readonly string[], left?: { ms: number }): Promise<string[]> {
  const tags = texts.reduce((sum, text) => sum + tagsOf(text).count, 0);
  if (tags > MOST.tags) throw tooComplex();
  const areShort = tags <= SHORT.tags && texts.join('').length <= SHORT.characters;
  return (areShort ? forShort : forLong).run(texts, [], left).catch((error: Error) => {
    throw error instanceof TaskFailed ? tooComplex(error) : error;
  });
}

/**
 * The markup that a transaction meets. Others may wait for a transaction, so it doesn't wait for the sanitiser: it is
 * rolled back, and runs again once its texts are clean.
 */
export class MarkupOfTransaction {
  static readonly #current = new AsyncLocalStorage<MarkupOfTransaction>();
  readonly #cleaned = new Map<string, string>();
  readonly #waiting = new Set<string>();
  readonly #left = { ms: MOST.ms };
  #isOpen = false;

  static get current(): MarkupOfTransaction | undefined {
    const current = this.#current.getStore();
    return current && current.#isOpen ? current : undefined;
  }

  async within<T>(run: () => Promise<T>): Promise<T> {
    this.#isOpen = true;
    try {
      const result = await MarkupOfTransaction.#current.run(this, run);
      this.refuseUnclean();
      return result;
    } finally {
      this.#isOpen = false;
    }
  }

  /** The clean text; as long as there is none, nothing. */
  take(markup: string): string {
    const cleaned = this.#cleaned.get(markup);
    if (cleaned === undefined) this.#waiting.add(markup);
    return cleaned ?? '';
  }

  refuseUnclean(): void {
    if (this.#waiting.size) throw new Refusal(503, 'The markup is not clean yet');
  }

  /** Between two runs. Tells whether there was anything to clean, without which another run makes no sense. */
  async clean(): Promise<boolean> {
    const texts = [...this.#waiting];
    this.#waiting.clear();
    if (!texts.length) return false;
    for (const [i, clean] of (await sanitise(texts, this.#left)).entries()) this.#cleaned.set(texts[i]!, clean);
    return true;
  }
}

export async function cleanMarkup(markup: string): Promise<string> {
  // Most texts hold only harmless tags without attributes.
  if (tagsOf(markup).arePlain) return markup;
  return MarkupOfTransaction.current?.take(markup) ?? (await sanitise([markup]))[0]!;
}
