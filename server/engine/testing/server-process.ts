import { spawn, type ChildProcess } from 'node:child_process';
import { once } from 'node:events';
import { fileURLToPath } from 'node:url';
import { databaseOf } from './test-databases.ts';

const main = fileURLToPath(new URL('./main-with-boats.ts', import.meta.url));
const COMPILE_CACHE = fileURLToPath(new URL('../../../.cache/node', import.meta.url));
/** A server must not outlive the tests, however these end. A benchmark asks for its CPU time. */
const FOLLOWS_ITS_PARENT = `data:text/javascript,process
  .on("disconnect", () => process.exit())
  .on("message", () => process.send(process.cpuUsage()))`;

/** Most tests are over before the database's code would be optimised. */
const FOR_SHORT_RUNS = ['--liftoff-only'];

export interface ServerProcess {
  /** Ends in "/". */
  readonly address: string;
  /** Everything that the server has logged. */
  readonly log: () => string;
  /** The milliseconds of CPU time that it has used so far. */
  cpu(): Promise<number>;
  /** Waits for a server that ends by itself. */
  ended(): Promise<void>;
  /** Lets the server finish what it has begun. */
  stop(): Promise<void>;
  /** Ends it in the middle of whatever it does. */
  kill(): Promise<void>;
}

const ended = async (child: ChildProcess, signal?: 'SIGTERM' | 'SIGKILL') => {
  if (child.exitCode !== null || child.signalCode !== null) return;
  const exit = once(child, 'exit');
  if (signal) child.kill(signal);
  await exit;
};

/** Starts the real server as it starts for people, on a free port; it also knows boats, which only tests need. */
export async function startServerProcess(
  dataFolder: string,
  env: Readonly<Record<string, string>> = {},
  runtime: readonly string[] = FOR_SHORT_RUNS,
): Promise<ServerProcess> {
  const DATABASE_URL = await databaseOf(dataFolder);
  const child = spawn(process.execPath, [...runtime, '--import', FOLLOWS_ITS_PARENT, main], {
    stdio: ['ignore', 'pipe', 'pipe', 'ipc'],
    env: {
      PATH: process.env['PATH'],
      CLIENT_DIR: process.env['CLIENT_DIR'],
      NODE_COMPILE_CACHE: process.env['NODE_COMPILE_CACHE'] ?? COMPILE_CACHE,
      PORT: '0',
      DATA_DIR: dataFolder,
      DATABASE_URL,
      DEMO_PASSWORD: 'secret',
      ...env,
    },
  });
  child.channel?.unref();
  let said = '';
  const address = await new Promise<string>((resolve, reject) => {
    const listen = (text: Buffer) => {
      said += text.toString();
      const ready = /^Ready after .* at (\S+)$/m.exec(said);
      if (ready) resolve(ready[1]!);
    };
    child.stdout!.on('data', listen);
    child.stderr!.on('data', listen);
    child.on('close', () => reject(new Error(`The server did not start:\n${said}`)));
  });
  return {
    address,
    log: () => said,
    async cpu() {
      child.send('cpu');
      const [{ user, system }] = (await once(child, 'message')) as [NodeJS.CpuUsage];
      return (user + system) / 1000;
    },
    ended: () => ended(child),
    stop: () => ended(child, 'SIGTERM'),
    kill: () => ended(child, 'SIGKILL'),
  };
}
