import { AsyncLocalStorage } from 'node:async_hooks';
import { workFor } from './current-sender.ts';
import { isInTransaction } from './database/current-transaction.ts';
import { Queues } from './queues.ts';
import { Quota } from './quota.ts';
import { senderOf, type Caller } from './session/caller.ts';

const KB = 1024;
const MB = 1024 * KB;

/**
 * How much one person gets. Visitors and guests count by their network, since anybody can be many of them; it gets more,
 * since a whole school may sign in from one.
 */
export const LIMITS = {
  person: {
    /** What one request may hold: text, by its bytes and values, lies in the memory, and files lie on the disk. */
    request: { text: 5 * MB, values: 100_000, files: 60, upload: 256 * MB },
    /** How many calls of `server.run`, `read` and `write` go on at a time for one sender, whose others wait for these. */
    atOnce: { run: 4, read: 3, write: 2 },
    /** What all unanswered requests of one sender may hold, and those of all such senders. Beyond it they are refused. */
    held: {
      requests: [300, 5000],
      text: [15 * MB, 40 * MB],
      upload: [512 * MB, 8192 * MB],
      reply: [100 * MB, 400 * MB],
    },
    /** The bytes of messages that a person may send by sockets within ten seconds, or else each connection. */
    messages: 1000 * KB,
  },
  network: {
    request: { text: 100 * KB, values: 2000, files: 1, upload: 32 * MB },
    atOnce: { run: 100, read: 16, write: 5 },
    held: {
      requests: [1000, 5000],
      text: [4 * MB, 16 * MB],
      upload: [128 * MB, 1024 * MB],
      reply: [100 * MB, 400 * MB],
    },
    messages: 10 * KB,
  },
} as const;

type Group = keyof typeof LIMITS;
const groupOf = ({ network }: Caller): Group => (network ? 'network' : 'person');

const quotasOf = ({ held }: (typeof LIMITS)[Group]) => ({
  requests: new Quota(held.requests),
  text: new Quota(held.text),
  upload: new Quota(held.upload),
  reply: new Quota(held.reply),
});

type Task = keyof (typeof LIMITS)['person']['atOnce'];
/** What runs in one of these waits only for those after it, or two of a sender's could wait for each other for ever. */
const ORDER: readonly Task[] = ['run', 'read', 'write'];

/** Lets in a few requests of each sender at a time, so that nobody else waits for hundreds. */
export class Gate {
  readonly #mostTransactions: number;
  readonly #queues = { run: new Queues(), read: new Queues(), write: new Queues() };
  readonly #running = new AsyncLocalStorage<Task>();
  readonly #quotas = { person: quotasOf(LIMITS.person), network: quotasOf(LIMITS.network) };

  constructor(mostTransactions: number) {
    this.#mostTransactions = mostTransactions;
  }

  run<T>(task: Task, caller: Caller, work: () => Promise<T>): Promise<T> {
    const sender = senderOf(caller);
    const running = this.#running.getStore();
    const mayWait = !isInTransaction() && (!running || ORDER.indexOf(task) > ORDER.indexOf(running));
    if (!sender || !mayWait) return workFor(sender, work);
    const most = LIMITS[groupOf(caller)].atOnce[task];
    // Where transactions run one by one, a second one would only keep others waiting.
    const atOnce = task === 'write' ? Math.min(most, this.#mostTransactions) : most;
    return this.#queues[task].run(sender, atOnce, () => this.#running.run(task, () => workFor(sender, work)));
  }

  /** What one request of the caller's may hold, and what counts all that theirs hold. */
  limitsFor(caller: Caller) {
    const group = groupOf(caller);
    return { request: LIMITS[group].request, quotas: this.#quotas[group] };
  }

  /** Whether something is being done that somebody has asked for. */
  get isBusy(): boolean {
    return this.#quotas.person.requests.isUsed || this.#quotas.network.requests.isUsed;
  }
}
