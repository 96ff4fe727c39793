import { availableParallelism } from 'node:os';
import { defineConfig } from 'vitest/config';
import { BaseSequencer, type TestSpecification } from 'vitest/node';

/** Generous, so that only hangs fail on a busy machine. */
const patient = { testTimeout: 600_000, hookTimeout: 600_000, expect: { poll: { timeout: 120_000 } } } as const;
const node = {
  ...patient,
  environment: 'node',
  globalSetup: ['server/engine/testing/shared-folder.ts'],
} as const;

/** The longest first. Begun late, they would run on alone when all others are done. */
const LONG_FLOWS = [
  'frame',
  'posts',
  'session',
  'menus-and-modules',
  'shell-details',
  'media-library',
  'front-door',
  'season',
  'play-board',
  'settings',
];

class LongFlowsFirst extends BaseSequencer {
  override async sort(files: TestSpecification[]): Promise<TestSpecification[]> {
    const rank = ({ moduleId }: TestSpecification) => {
      const place = LONG_FLOWS.findIndex((name) => moduleId.endsWith(`/e2e/${name}.test.ts`));
      return place < 0 ? LONG_FLOWS.length : place;
    };
    return (await super.sort(files)).sort((a, b) => rank(a) - rank(b));
  }
}

export default defineConfig({
  test: {
    sequence: { sequencer: LongFlowsFirst },
    projects: [
      {
        test: {
          ...node,
          name: 'server',
          include: ['server/**/*.test.ts', 'scripts/**/*.test.ts'],
        },
      },
      {
        test: {
          ...patient,
          name: 'domain',
          include: ['domain/**/*.test.ts'],
          // Rules keep no state, so all files of a worker share its modules.
          isolate: false,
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
          // Each file has a server and a browser of its own, which often wait for each other.
          maxWorkers: Math.ceil(availableParallelism() * 0.75),
          sequence: { groupOrder: 1 },
        },
      },
    ],
  },
});
