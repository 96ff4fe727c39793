import { rm } from 'node:fs/promises';
import { join } from 'node:path';
import { afterAll } from 'vitest';
import { admit } from './admit.ts';
import { emptyDataFolder, newDataFolder } from './first-data.ts';
import { startServerProcess, type ServerProcess } from './server-process.ts';
import { Visitor } from './visitor.ts';

export interface TestServer extends ServerProcess {
  readonly dataFolder: string;
  /** Someone who has not signed in. */
  readonly visitor: Visitor;
  /** Signs in one of the demo accounts, in the given enterprise or the account's usual one. */
  signIn(account: string, enterpriseId?: number): Promise<Visitor>;
  /** Takes a demo account into a further enterprise, as a fan unless the role says otherwise. */
  admit(account: string, enterpriseId: number, role?: string): Promise<void>;
}

/** Starts a server with demo content for a test file: `const server = await startTestServer()` at its top. */
export async function startTestServer(env: Readonly<Record<string, string>> = {}): Promise<TestServer> {
  let running: ServerProcess | undefined;
  const dataFolder = await (env['DEMO_CONTENT'] === 'off' ? emptyDataFolder() : newDataFolder());
  afterAll(async () => {
    await running?.stop();
    // The end of the run would take long to remove them all. What is still in use is left to it.
    await rm(dataFolder, { recursive: true, force: true }).catch(() => undefined);
  });
  // Only the browser flows name the client: its many routes take a sixth of a start, and its texts replace the server's.
  running = await startServerProcess(dataFolder, { CLIENT_DIR: join(dataFolder, 'no-client'), ...env });
  const visitor = new Visitor(running.address);
  const signIn: TestServer['signIn'] = (account, enterpriseId) => visitor.signIn(account, 'secret', enterpriseId);
  return {
    ...running,
    dataFolder,
    visitor,
    signIn,
    admit: (account, enterpriseId, role) => admit(visitor, account, enterpriseId, role),
  };
}
