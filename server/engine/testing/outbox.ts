import { readdir, readFile } from 'node:fs/promises';
import { join } from 'node:path';
import { setTimeout as pause } from 'node:timers/promises';

/** Generous, so that only hangs fail on a busy machine. */
const MOST_MS = 120_000;

/** The mails to an address, oldest first, as soon as there are that many: mails go out after the reply. */
export async function mailsTo(dataFolder: string, address: string, count = 1): Promise<string[]> {
  const folder = join(dataFolder, 'outbox');
  for (const end = Date.now() + MOST_MS; ; await pause(30)) {
    const names = (await readdir(folder).catch(() => [])).filter((name) => name.endsWith('.eml')).sort();
    const mails = await Promise.all(names.map((name) => readFile(join(folder, name), 'utf8')));
    const found = mails
      .filter((mail) => mail.includes(`To: ${address}`))
      .map((mail) => mail.replace(/=\r?\n/g, '').replace(/=3D/g, '='));
    if (found.length >= count || Date.now() > end) return found;
  }
}

/** The one-time code in a mail. */
export const codeIn = (mail: string | undefined) => /\(OTP\): (\w{8})/.exec(mail ?? '')?.[1] ?? '';
