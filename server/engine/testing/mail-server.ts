import { once } from 'node:events';
import { createServer, type AddressInfo, type Socket } from 'node:net';
import { setTimeout as pause } from 'node:timers/promises';

export interface MailServer {
  readonly url: string;
  /** The addresses that mails have arrived for. */
  readonly received: string[];
  readonly mostConnections: () => number;
  /** What it answers to each mail, in place of taking it. */
  refusal: string;
  close(): void;
}

/** A mail server that takes its time, and turns away who opens more than ten connections. */
export async function startMailServer(delayMs = 0): Promise<MailServer> {
  const received: string[] = [];
  const open = new Set<Socket>();
  let most = 0;
  const server = createServer((socket) => {
    open.add(socket);
    most = Math.max(most, open.size);
    socket.on('close', () => open.delete(socket)).on('error', () => undefined);
    if (open.size > 10) return socket.end('421 Too many connections\r\n');
    let [text, to, inMail] = ['', '', false];
    const answer = (line: string) => socket.write(`${line}\r\n`);
    const take = async (line: string) => {
      if (inMail) {
        if (line !== '.') return;
        inMail = false;
        await pause(delayMs);
        if (!running.refusal) received.push(to);
        return answer(running.refusal || '250 Taken');
      }
      const [command] = line.toUpperCase().split(/[ :]/);
      to = /^RCPT TO:<(.*)>/i.exec(line)?.[1] ?? to;
      inMail = command === 'DATA';
      answer(inMail ? '354 Go on' : command === 'QUIT' ? '221 Bye' : '250 Fine');
    };
    let turn: Promise<unknown> = Promise.resolve();
    socket.on('data', (data) => {
      const lines = (text + data.toString()).split('\r\n');
      text = lines.pop()!;
      for (const line of lines) turn = turn.then(() => take(line));
    });
    answer('220 Ready');
  }).listen(0, '127.0.0.1');
  await once(server, 'listening');
  const running: MailServer = {
    url: `smtp://127.0.0.1:${(server.address() as AddressInfo).port}`,
    received,
    mostConnections: () => most,
    refusal: '',
    close: () => {
      server.close();
      for (const socket of open) socket.destroy();
    },
  };
  return running;
}
