import { availableParallelism } from 'node:os';
import { defineConfig } from 'vitest/config';

/** Generous, so that only hangs fail on a busy machine. */
const patient = { testTimeout: 600_000, hookTimeout: 600_000, expect: { poll: { timeout: 120_000 } } } as const;
const node = {
  ...patient,
  environment: 'node',
  globalSetup: ['server/engine/testing/shared-folder.ts'],
} as const;

export default defineConfig({
  test: {
    projects: [
      {
        test: {
          ...node,
          name: 'server',
          include: ['domain/**/*.test.ts', 'server/**/*.test.ts', 'scripts/**/*.test.ts'],
        },
      },
      {
        // Classes without templates: services, rules and engines. Pages are tried in the browser flows.
        oxc: { decorator: { legacy: true } },
        test: {
          ...patient,
          name: 'app',
          include: ['app/**/*.test.ts'],
          environment: 'jsdom',
          // Creates the jsdom environment once per worker instead of once per file.
          pool: 'vmThreads',
          setupFiles: ['app/test-injector.ts'],
        },
      },
      {
        test: {
          ...node,
          name: 'e2e',
          include: ['e2e/**/*.test.ts'],
          globalSetup: [...node.globalSetup, 'e2e/build-once.ts'],
          // Each file has a server and a browser of its own: a few at once, when the other tests are done.
          maxWorkers: Math.ceil(availableParallelism() / 2),
          sequence: { groupOrder: 1 },
        },
      },
    ],
  },
});
