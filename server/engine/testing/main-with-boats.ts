import { serve } from '../serve.ts';
import boats from './boats.ts';

// The benchmark has more boats than a published file could list.
const more = boats.filter(({ provides }) => provides !== 'publication' || !process.env['BOATS_UNPUBLISHED']);
const { server } = await serve(more);
if (process.env['PUBLISH_AND_END']) {
  await server.publisher.publishStale();
  process.kill(process.pid, 'SIGTERM');
}
