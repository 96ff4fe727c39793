import { notFound } from '../../engine/http/refusal.ts';
import { route } from '../../engine/http/route.ts';
import { job } from '../../engine/jobs/job.ts';
import { publishedPlace } from '../../engine/publisher/published-paths.ts';

/** Only what is published is read this way: JSON files of an enterprise, and those meant for everybody. */
const PUBLISHED = /^assets\/(enterprises\/\d+|demo-jsons)\/([\w-]+\/)*[\w-]+\.json$/;

export default [
  route('GET', 'api/v1/assetsdata', {
    anonymous: true,
    async handle(work, { query }) {
      const path = (query['filepath'] ?? '').replace(/^\/+/, '');
      const published = publishedPlace(path);
      if (published) await work.server.publisher.beforeReading(...published);
      const file = PUBLISHED.test(path) ? await work.server.publicFiles.read(path) : undefined;
      if (!file) throw notFound();
      return JSON.parse(file.toString('utf8')) as unknown;
    },
  }),
  // Files that nobody has read since their change, or that could not be written, for example on a full disk.
  job('late files', 600, ({ publisher }) => publisher.publishStale()),
];
