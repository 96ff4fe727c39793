import { once } from 'node:events';
import { Worker, type Transferable } from 'node:worker_threads';
import { currentSender } from '../current-sender.ts';
import { Refusal } from '../http/refusal.ts';
import { Queues } from '../queues.ts';
import type { Outcome } from './answer-tasks.ts';

interface Limits {
  /** So many tasks run side by side; the others wait. */
  readonly threads: number;
  /** Processor time for one task, so that a busy machine refuses no more than an idle one. */
  readonly longestMs: number;
  readonly memoryMb: number;
}

const LOOK_EVERY_MS = 100;

/** A task that failed by itself, or was stopped because it took too much time or memory. */
export class TaskFailed extends Error {}

/** One thread, which is started with its first task, since that can take a second, and again after it was stopped. */
class Thread {
  readonly #script: URL;
  readonly #limits: Limits;
  #worker?: Worker;
  #turn: Promise<unknown> = Promise.resolve();
  waiting = 0;

  constructor(script: URL, limits: Limits) {
    this.#script = script;
    this.#limits = limits;
  }

  run(task: unknown, files: readonly Transferable[], longestMs: number): Promise<{ outcome: Outcome; ms: number }> {
    this.waiting++;
    const done = this.#turn.then(() => this.#run(task, files, longestMs)).finally(() => this.waiting--);
    this.#turn = done.catch(() => undefined);
    return done;
  }

  async #started(): Promise<Worker> {
    if (this.#worker) return this.#worker;
    const worker = new Worker(this.#script, { resourceLimits: { maxOldGenerationSizeMb: this.#limits.memoryMb } });
    await once(worker, 'message');
    // An error event without a listener ends the process.
    worker.on('error', () => undefined);
    worker.on('exit', () => {
      if (this.#worker === worker) this.#worker = undefined;
    });
    return (this.#worker = worker);
  }

  async #run(task: unknown, files: readonly Transferable[], longestMs: number) {
    const worker = await this.#started();
    worker.ref();
    const before = await worker.cpuUsage();
    const spent = async () => {
      const { user, system } = await worker.cpuUsage(before);
      return (user + system) / 1000;
    };
    const stop = new AbortController();
    const watch = setInterval(
      () =>
        spent().then(
          (ms) => ms > longestMs && stop.abort(),
          () => stop.abort(),
        ),
      LOOK_EVERY_MS,
    );
    try {
      worker.postMessage(task, files);
      const [outcome] = (await once(worker, 'message', { signal: stop.signal })) as [Outcome];
      return { outcome, ms: await spent() };
    } catch (cause) {
      this.#worker = undefined;
      void worker.terminate();
      throw new TaskFailed('The task took too much time or memory', { cause });
    } finally {
      clearInterval(watch);
      worker.unref();
    }
  }
}

/**
 * Runs what a caller can make costly in threads of its own, away from all others' requests. Where there are several, no
 * single person occupies them all.
 */
export class LimitedThreads<Task, Result> {
  readonly #script: URL;
  readonly #limits: Limits;
  readonly #threads: Thread[] = [];
  readonly #queues = new Queues();

  constructor(script: URL, limits: Limits) {
    this.#script = script;
    this.#limits = limits;
  }

  /** Of several tasks for one request, each gets what is `left` of its time. */
  async run(task: Task, files: readonly Transferable[] = [], left = { ms: this.#limits.longestMs }): Promise<Result> {
    const begin = () => this.#free().run(task, files, left.ms);
    const sender = currentSender();
    const most = Math.max(1, this.#limits.threads - 1);
    const { outcome, ms } = await (sender ? this.#queues.run(sender, most, begin) : begin());
    left.ms -= ms;
    if ('error' in outcome) throw new TaskFailed(outcome.error);
    if ('refused' in outcome) {
      const { statusCode, message, ...more } = outcome.refused;
      throw new Refusal(statusCode, message, more);
    }
    return outcome.result as Result;
  }

  #free(): Thread {
    const idle = this.#threads.find(({ waiting }) => !waiting);
    if (idle) return idle;
    if (this.#threads.length < this.#limits.threads) {
      const added = new Thread(this.#script, this.#limits);
      this.#threads.push(added);
      return added;
    }
    return this.#threads.reduce((one, other) => (other.waiting < one.waiting ? other : one));
  }
}
