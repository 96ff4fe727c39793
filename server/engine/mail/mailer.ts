import { randomBytes } from 'node:crypto';
import { readdir } from 'node:fs/promises';
import { join } from 'node:path';
import { setTimeout as pause } from 'node:timers/promises';
import { createTransport, type Transporter } from 'nodemailer';
import type { FileStore } from '../files/file-store.ts';
import { Queues } from '../queues.ts';
import type { Settings } from '../settings.ts';

export interface Mail {
  readonly to: string;
  readonly subject: string;
  readonly text?: string;
  readonly html?: string;
  readonly replyTo?: string;
  /** Each `path` is a file of this server's own stores. */
  readonly attachments?: { filename: string; path: string }[];
}

/** A mail that is tried again until it has gone out or is of no more use. */
interface WaitingMail {
  readonly mail: Mail;
  /** The profile id of who caused it. */
  readonly by: number;
  readonly goodUntil: string;
}

/** Many mail servers take no more than ten at a time from one address. */
const CONNECTIONS = 3;
/** An import can cause thousands, and somebody else waits for a code. */
const OF_ONE_PERSON = CONNECTIONS - 1;
const FIRST_PAUSE_MS = 2_000;
const LONGEST_PAUSE_MS = 30 * 60_000;
const WAITING = 'waiting';

/** The address does not exist. Everything else may be better soon, or after a change of the settings. */
const isRefusedForGood = (error: unknown) => {
  const { command, responseCode = 0 } = error as { command?: string; responseCode?: number };
  return command === 'RCPT TO' && responseCode >= 500;
};

/**
 * Sends mails by the configured server, over a few connections that it keeps. Without one, or when a mail can't go out at
 * all, it stays in the outbox folder as a file of its own.
 */
export class Mailer {
  readonly #settings: Settings;
  readonly #outbox: FileStore;
  readonly #log: (where: string, error: unknown) => void;
  readonly #waiting = new Map<string, WaitingMail>();
  /** By who caused them. */
  readonly #unsent = new Map<number, number>();
  readonly #queues = new Queues();
  #transport?: Transporter;
  #kept = 0;
  #isFailing = false;
  #isClosed = false;

  constructor(settings: Settings, outbox: FileStore, log: (where: string, error: unknown) => void) {
    this.#settings = settings;
    this.#outbox = outbox;
    this.#log = log;
  }

  /** Takes up the mails that were waiting when the server last ended. */
  async start(): Promise<void> {
    if (!this.#settings.smtpUrl) return;
    const names = await readdir(join(this.#outbox.folder, WAITING)).catch(() => []);
    for (const name of names.filter((one) => one.endsWith('.json')).sort()) {
      const text = await this.#outbox.read(`${WAITING}/${name}`);
      const waiting = JSON.parse(String(text)) as WaitingMail;
      this.#waiting.set(name, waiting);
      void this.#deliver(name, waiting);
    }
  }

  /** Tries once, and throws when the mail did not go out. */
  async send(mail: Mail): Promise<void> {
    if (!this.#settings.smtpUrl) {
      await this.#keep(mail);
      // The demo only pretends to send.
      if (this.#settings.demoContent) return;
      throw new Error('There is no mail server: SMTP_URL is not set');
    }
    try {
      await this.#sendNow(mail);
    } catch (error) {
      if (!this.#isClosed) await this.#keep(mail);
      throw error;
    }
  }

  /** Sends in the background, and tries again with growing pauses, also after a restart, as long as the mail is of use. */
  post(mail: Mail, by: number, minutes: number): void {
    const name = `${this.#nextName()}.json`;
    const waiting = { mail, by, goodUntil: new Date(Date.now() + minutes * 60_000).toISOString() };
    if (this.#settings.smtpUrl) this.#waiting.set(name, waiting);
    else this.#unsent.set(by, this.unsentOf(by) + 1);
    const sending = this.#settings.smtpUrl
      ? this.#outbox
          .write(`${WAITING}/${name}`, JSON.stringify(waiting))
          .catch((error: unknown) => this.#log('keeping a mail', error))
          .then(() => this.#deliver(name, waiting))
      : this.#keep(mail);
    sending.catch((error: unknown) => this.#log('mail', error));
  }

  /** How many of the mails that somebody has caused are still to go. */
  waitingOf(profileId: number): number {
    return [...this.#waiting.values()].filter(({ by }) => by === profileId).length;
  }

  /** How many mails somebody has caused since the start that no mail server was there to take. */
  unsentOf(profileId: number): number {
    return this.#unsent.get(profileId) ?? 0;
  }

  close(): void {
    this.#isClosed = true;
    this.#transport?.close();
  }

  async #deliver(name: string, { mail, by, goodUntil }: WaitingMail): Promise<void> {
    if (this.#isClosed) return;
    // Visitors have no profile. They get few mails, each at their own address.
    const queue = by ? String(by) : mail.to;
    for (let wait = FIRST_PAUSE_MS; ; wait = Math.min(2 * wait, LONGEST_PAUSE_MS)) {
      try {
        if (goodUntil < new Date().toISOString()) throw new Error('The mail server has not taken it in time');
        await this.#queues.run(queue, OF_ONE_PERSON, () => this.#sendNow(mail));
        this.#isFailing = false;
        break;
      } catch (error) {
        if (this.#isClosed) return;
        const isOver = isRefusedForGood(error) || new Date(Date.now() + wait).toISOString() > goodUntil;
        // A mail server that is down would fill the log.
        if (isOver || !this.#isFailing) this.#log(isOver ? 'a mail that is given up' : 'mail', error);
        if (isOver) {
          await this.#keep(mail);
          break;
        }
        this.#isFailing = true;
      }
      await pause(wait, undefined, { ref: false });
      if (this.#isClosed) return;
    }
    this.#waiting.delete(name);
    await this.#outbox.remove(`${WAITING}/${name}`);
  }

  #message(mail: Mail) {
    const oneLine = (text: string) => text.replace(/[\r\n]+/g, ' ').trim();
    return { ...mail, to: oneLine(mail.to), subject: oneLine(mail.subject), from: this.#settings.mailSender };
  }

  async #sendNow(mail: Mail): Promise<void> {
    const url = this.#settings.smtpUrl!;
    this.#transport ??= createTransport({ url, pool: true, maxConnections: CONNECTIONS });
    await this.#transport.sendMail(this.#message(mail));
  }

  /** The names follow the order of sending. */
  #nextName(): string {
    const order = String(this.#kept++).padStart(6, '0');
    return `${new Date().toISOString().replace(/[:.]/g, '-')}-${order}-${randomBytes(3).toString('hex')}`;
  }

  async #keep(mail: Mail): Promise<void> {
    // Named before it is composed, which takes longer with pictures.
    const name = `${this.#nextName()}.eml`;
    const composed = await createTransport({ streamTransport: true, buffer: true }).sendMail(this.#message(mail));
    await this.#outbox.write(name, composed.message as Buffer);
  }
}
