import { job } from '../engine/jobs/job.ts';

// By the first run, the database has ended whatever an earlier process had begun.
export default job('files of interrupted changes', 3600, (server) => server.unsettledFiles.removeLeft(server));
