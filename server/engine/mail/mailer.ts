import { randomBytes } from 'node:crypto';
import { createTransport } from 'nodemailer';
import type { FileStore } from '../files/file-store.ts';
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

/** Sends mails by the configured server; a mail that can't go out stays in the outbox folder as a file of its own. */
export class Mailer {
  readonly #settings: Settings;
  readonly #outbox: FileStore;
  #kept = 0;

  constructor(settings: Settings, outbox: FileStore) {
    this.#settings = settings;
    this.#outbox = outbox;
  }

  async send(mail: Mail): Promise<void> {
    const oneLine = (text: string) => text.replace(/[\r\n]+/g, ' ').trim();
    const message = { ...mail, to: oneLine(mail.to), subject: oneLine(mail.subject), from: this.#settings.mailSender };
    const { smtpUrl } = this.#settings;
    if (!smtpUrl) return this.#keep(message);
    try {
      await createTransport(smtpUrl).sendMail(message);
    } catch (error) {
      await this.#keep(message);
      throw error;
    }
  }

  async #keep(message: Mail & { readonly from: string }): Promise<void> {
    // Named before it is composed, which takes longer with pictures: the names follow the order of sending.
    const order = String(this.#kept++).padStart(6, '0');
    const name = `${new Date().toISOString().replace(/[:.]/g, '-')}-${order}-${randomBytes(3).toString('hex')}.eml`;
    const composed = await createTransport({ streamTransport: true, buffer: true }).sendMail(message);
    await this.#outbox.write(name, composed.message as Buffer);
  }
}
