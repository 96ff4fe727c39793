import { afterAll } from 'vitest';
import { emptyDataFolder, newDataFolder } from './first-data.ts';
import { startServerProcess, type ServerProcess } from './server-process.ts';
import { Visitor } from './visitor.ts';

export interface TestServer extends ServerProcess {
  readonly dataFolder: string;
  /** Someone who has not signed in. */
  readonly visitor: Visitor;
  /** Signs in one of the demo accounts, in the given enterprise or the account's usual one. */
  signIn(account: string, enterpriseId?: number): Promise<Visitor>;
}

/** Starts a server with demo content for a test file: `const server = await startTestServer()` at its top. */
export async function startTestServer(env: Readonly<Record<string, string>> = {}): Promise<TestServer> {
  let running: ServerProcess | undefined;
  afterAll(() => running?.stop());
  const dataFolder = await (env['DEMO_CONTENT'] === 'off' ? emptyDataFolder() : newDataFolder());
  running = await startServerProcess(dataFolder, env);
  const visitor = new Visitor(running.address);
  return {
    ...running,
    dataFolder,
    visitor,
    signIn: (account, enterpriseId) => visitor.signIn(account, 'secret', enterpriseId),
  };
}
