import {
  buildFileName,
  type BuildRequest,
  buildRequest,
  isDownloadable,
  LARGEST_SIGNATURE,
  PENDING,
  releaseValues,
} from '../../../domain/admin/builds/build-request.ts';
import { notAllowed, notFound, notValid, Refusal } from '../../engine/http/refusal.ts';
import { FileReply } from '../../engine/http/route.ts';
import { lookups } from '../../engine/lookups/lookups.ts';
import { page } from '../../engine/pages/page.ts';
import { collection, type Draft } from '../../engine/records/collection.ts';
import type { Condition } from '../../engine/records/conditions.ts';
import { seed } from '../../engine/seeds/seed.ts';
import { mayActIn } from '../../engine/session/caller.ts';
import type { Work } from '../../engine/work.ts';
import { builtFile, wakeBuildQueue } from './build-queue.ts';
import { enterpriseData, zipped } from './enterprise-data.ts';

const ZIP = 'application/zip';
const MOST_PENDING = 3;

function check(draft: Draft<BuildRequest>, { caller }: Work): void {
  if (!draft.enterprises!.every(({ enterprise_id }) => mayActIn(caller, enterprise_id))) throw notValid('enterprises');
  // By now it is encoded and encrypted, which nearly doubles its size.
  if ((draft.build_signature?.length ?? 0) > 3 * LARGEST_SIGNATURE) throw notValid('build_signature');
}

async function enqueue(draft: Draft<BuildRequest>, work: Work): Promise<void> {
  const enterpriseId = draft.enterprise!.enterprise_id;
  await work.tx.query('select pg_advisory_xact_lock(hashtext($1))', [`builds of ${enterpriseId}`]);
  const own: Condition = { path: 'enterprise.enterprise_id', is: enterpriseId };
  const earlier = await work.records.find(buildRequest, own);
  if (earlier.filter(({ status }) => PENDING.includes(status)).length >= MOST_PENDING)
    throw new Refusal(409, 'Other builds are still waiting', { code: 'QUEUE_FULL' });
  Object.assign(draft, { build_version: `1.0.${earlier.length + 1}`, status: 'QUEUED', build_path: '' });
  work.afterCommit(() => wakeBuildQueue(work.server));
}

export default [
  collection(buildRequest, {
    defaults: () => ({ build_type: 'Demo' as const }),
    // A request stays as it was made.
    adapt: ({ body, before }) => (before ? { is_enabled: body['is_enabled'] } : body),
    async beforeWrite({ draft, work, before }) {
      if (before) return;
      if (draft.build_type === 'Release') {
        draft.enterprises = releaseValues(draft.enterprise!).enterprises;
        delete draft.expiry_in_days;
      }
      check(draft, work);
      await enqueue(draft, work);
    },
    reads: {
      download: {
        right: 'DOWNLOAD',
        async run({ work: { server, now }, record }) {
          const data = record && isDownloadable(record, { now }) && (await server.privateFiles.read(builtFile(record)));
          if (!data) throw notFound();
          return new FileReply(data, ZIP, buildFileName(record));
        },
      },
      data: {
        right: 'DOWNLOAD',
        flag: 'downloaddata',
        async run({ work: { caller, server }, query }) {
          const id = Number(query['enterprise.enterprise_id'] ?? caller.enterprise.enterprise_id);
          if (!mayActIn(caller, id) || !(await server.enterpriseNames()).has(id)) throw notAllowed();
          return new FileReply(await zipped(await enterpriseData(server, id)), ZIP, `enterprise-${id}-data.zip`);
        },
      },
    },
  }),
  page('BUILD_MANAGER', {
    names: { en: 'Build manager', hd: 'बिल्ड प्रबंधन', sp: 'Gestor de compilaciones', te: 'బిల్డ్ మేనేజర్' },
    application: 'CORE_FEATURES_MANAGER',
    route: '/admin/buildmanager',
    tables: ['buildmanager'],
    searchFields: ['header_title', 'app_id', 'git_Project_name', 'platform_type', 'createdAt'],
    access: { admin: ['VIEW', 'CREATE', 'EDIT', 'DOWNLOAD', 'ACTIVATE', 'INACTIVATE', 'STATS', 'FILTERS'] },
    places: [{ menu: 'SETTINGS', icon: 'mobile-screen', order: 66 }],
  }),
  ...lookups(
    'CORE_FEATURES_MANAGER',
    { Android: ['Android', 'Android', 'Android'], iOS: ['iOS', 'iOS', 'iOS'] },
    { PLATFORM_TYPES: ['Android', 'iOS'] },
  ),
  seed('builds', 30, async ({ add, enterprise, lookup, daysFromNow }) => {
    await add(buildRequest, {
      enterprise: enterprise(1),
      build_type: 'Demo',
      enterprises: [enterprise(1), enterprise(2)],
      header_title: 'Ridge Open Day',
      app_id: 'org.example.ridge.openday',
      platform_type: lookup('PLATFORM_TYPES', 'ANDROID'),
      git_Project_name: 'ridge-open-day',
      expiry_in_days: '30',
      expires_at: daysFromNow(-12),
      is_sync_enabled: true,
      is_analytics_enabled: false,
      show_industries: false,
      build_version: '1.0.1',
      status: 'EXPIRED',
      build_path: '',
      is_enabled: true,
    });
  }),
];
