import { type BuildRequest, buildRequest, PENDING } from '../../../domain/admin/builds/build-request.ts';
import { job } from '../../engine/jobs/job.ts';
import type { Server } from '../../engine/server.ts';
import { BuildFailed, nativeProject } from './native-project.ts';

const DAY_MS = 86_400_000;

/** Servers whose queue was found empty; they don't ask the database again until a request comes. */
const idle = new WeakSet<Server>();
export const wakeBuildQueue = (server: Server): void => void idle.delete(server);

export const builtFile = ({ _id, enterprise }: BuildRequest) =>
  `enterprises/${enterprise.enterprise_id}/buildmanager/${_id}.zip`;

const change = (server: Server, { _id }: BuildRequest, changes: Partial<BuildRequest>) =>
  server.write(server.itself, (work) => work.records.update(buildRequest, _id, changes));

async function make(server: Server, build: BuildRequest): Promise<Partial<BuildRequest>> {
  try {
    await server.privateFiles.write(builtFile(build), await nativeProject(build, server));
    const days = Number(build.expiry_in_days);
    return {
      status: 'COMPLETED',
      build_path: `api/v1/buildmanager/${build._id}?type=download`,
      ...(days > 0 && { expires_at: new Date(Date.now() + days * DAY_MS).toISOString() }),
    };
  } catch (error) {
    if (error instanceof BuildFailed)
      return { status: 'FAILED', failure: error.failure, failure_detail: error.message };
    server.log(`build ${build._id}`, error);
    return { status: 'FAILED', failure: 'SERVER_FAULT' };
  }
}

export default [
  // One build at a time, oldest first. One that a stop has interrupted is still pending, and starts again.
  job('builds', 1, async (server) => {
    if (idle.has(server)) return;
    idle.add(server);
    const [build] = await server
      .read(server.itself, ({ records }) =>
        records.find(buildRequest, { path: 'status', is: [...PENDING] }, { sort: '_id$1', limit: 1 }),
      )
      .catch((error: unknown) => {
        wakeBuildQueue(server);
        throw error;
      });
    if (!build) return;
    wakeBuildQueue(server);
    await change(server, build, { status: 'BUILDING' });
    await change(server, build, await make(server, build));
  }),
  job('expired builds', 600, async (server) => {
    const built = await server.read(server.itself, ({ records }) =>
      records.find(buildRequest, { path: 'status', is: 'COMPLETED' }),
    );
    for (const build of built.filter(({ expires_at }) => expires_at && new Date(expires_at) <= new Date())) {
      await change(server, build, { status: 'EXPIRED', build_path: '' });
      await server.privateFiles.remove(builtFile(build));
    }
  }),
];
