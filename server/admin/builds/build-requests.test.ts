import { mkdir, mkdtemp, rm, writeFile } from 'node:fs/promises';
import { tmpdir } from 'node:os';
import { join } from 'node:path';
import { runInNewContext } from 'node:vm';
import JSZip from 'jszip';
import { afterAll, expect, test } from 'vitest';
import { type BuildRequest, PENDING } from '../../../domain/admin/builds/build-request.ts';
import type { LookupRef } from '../../../domain/records/references.ts';
import { startTestServer } from '../../engine/testing/test-server.ts';

const client = await mkdtemp(join(tmpdir(), 'client-'));
afterAll(() => rm(client, { recursive: true }));
await writeFile(join(client, 'index.html'), '<html><head></head></html>');
await writeFile(join(client, 'env.js'), 'window.__env = { build_json: {} };');
await writeFile(join(client, 'env.js.gz'), '');
await mkdir(join(client, 'assets/i18n'), { recursive: true });
await writeFile(join(client, 'assets/i18n/en.json'), '{"POLICIES":{"PRIVACY_TEXT":"Nobody else reads it."}}');

const server = await startTestServer({ CLIENT_DIR: client, PUBLIC_URL: 'https://app.example.org' });
const admin = await server.signIn('ridge.admin');
const { PLATFORM_TYPES: platforms } = await server.visitor.get<{ PLATFORM_TYPES: LookupRef[] }>(
  '/assets/enterprises/1/lookup_codes/list/en.json',
);

const SECRETS = { key_value: 'store-secret-1', alias_password: 'key-secret-2', build_signature: 'a2V5LXN0b3JlLTM=' };
const request = (platform: string, more: object = {}) => ({
  build_type: 'Demo',
  enterprises: [{ enterprise_id: 1 }],
  header_title: 'R&D `id` "Day"; <1>',
  app_id: 'org.example.ridge',
  git_Project_name: 'ridge',
  platform_type: platforms.find(({ lookup_name }) => lookup_name === platform),
  expiry_in_days: '30',
  ...more,
});

async function built(body: object): Promise<BuildRequest> {
  const { _id } = await admin.post<BuildRequest>('buildmanager/', body);
  const read = () => admin.get<BuildRequest>(`buildmanager/${_id}`);
  // Thousands of files are copied, which takes a minute even on a good machine that runs other tests, too.
  const patience = { interval: 300, timeout: 500_000 };
  await expect.poll(async () => PENDING.includes((await read()).status), patience).toBe(false);
  return read();
}

async function filesAt(path: string): Promise<Record<string, string>> {
  const reply = await fetch(new URL(path, server.address), { headers: { token: admin.token! } });
  const files = Object.values((await JSZip.loadAsync(await reply.arrayBuffer())).files).filter(({ dir }) => !dir);
  return Object.fromEntries(await Promise.all(files.map(async (file) => [file.name, await file.async('text')])));
}

test('a release is an Android project for the own enterprise, without the signing data', async () => {
  const sent = { build_type: 'Release', enterprises: [{ enterprise_id: 2 }], build_path: '../x', ...SECRETS };
  const build = await built(request('ANDROID', { ...sent, is_sync_enabled: true }));
  expect(build).toMatchObject({ status: 'COMPLETED', build_version: '1.0.2', enterprises: [{ enterprise_id: 1 }] });

  const files = await filesAt(build.build_path);
  const main = 'ridge/android/app/src/main';
  expect(files['ridge/android/app/build.gradle']).toMatch(/org\.example\.ridge[^]*versionName "1\.0\.2"/);
  // With an older Android than a plug-in needs, the project can't be built.
  const needed = Object.values(files).map((text) => Number(/^ +minSdk (\d+)$/m.exec(text)?.[1] ?? 0));
  const oldest = Number(/minSdkVersion = (\d+)/.exec(files['ridge/android/variables.gradle']!)?.[1]);
  expect(oldest).toBeGreaterThanOrEqual(Math.max(...needed));
  expect(files[`${main}/res/values/strings.xml`]).toContain('R&amp;D `id` \\"Day\\"; &lt;1>');
  expect(files[`${main}/assets/public/assets/enterprises/1/default_ui_settings/defaultUI.json`]).toContain('Ridge');
  const splash = JSON.parse(files['ridge/www/assets/enterprises/1/splash_screen.json']!) as { image: string };
  expect(files[`${main}/assets/public/${splash.image}`]).toContain('<svg');
  expect(Object.keys(files).filter((name) => /\.gz$|enterprises\/[23]\//.test(name))).toEqual([]);
  const window = {} as { __env: object };
  runInNewContext(files[`${main}/assets/public/env.js`]!, { window });
  expect(window.__env).toMatchObject({
    build_json: { enterprise_id: '1', is_sync_enable: true },
    instances: { demo: { apiUrl: 'https://app.example.org/' } },
  });
  const everything = JSON.stringify([files, build, await admin.get('buildmanager')]);
  for (const secret of [...Object.values(SECRETS), process.cwd()]) expect(everything.includes(secret)).toBe(false);

  const other = await server.signIn('harbour.admin');
  expect((await other.ask('GET', `/${build.build_path}`)).status).toBeGreaterThanOrEqual(403);
  await admin.put(`buildmanager/${build._id}`, { is_enabled: false, app_id: 'org.other' });
  expect(await admin.get(`buildmanager/${build._id}`)).toMatchObject({ app_id: build.app_id });
  expect((await admin.ask('GET', `/${build.build_path}`)).status).toBe(404);
});

test('a demo is an iOS project with the data of all its enterprises, kept for its days', async () => {
  const enterprises = [{ enterprise_id: 2 }, { enterprise_id: 1 }];
  const build = await built(request('IOS', { enterprises, expiry_in_days: '2' }));
  expect(build.enterprises.map(({ short_name }) => short_name)).toEqual(['Lakeside', 'Ridge']);
  expect((Date.parse(build.expires_at!) - Date.now()) / 86_400_000).toBeCloseTo(2, 1);
  const files = await filesAt(build.build_path);
  expect(files['ridge/ios/App/App/Info.plist']).toContain('NSCameraUsageDescription');
  expect(files['ridge/ios/App/App/App.entitlements']).toContain('healthkit');
  expect(files['ridge/ios/App/App.xcodeproj/project.pbxproj']).toContain('App/App.entitlements');
  expect(files).toHaveProperty(['ridge/ios/App/App/public/assets/enterprises/2/default_ui_settings/defaultUI.json']);
});

test.for([
  { app_id: 'org.example.ridge school' },
  { git_Project_name: '../ridge' },
  { header_title: 'A$&B' },
  { expiry_in_days: '99999999999999999999' },
  { enterprises: [] },
  { enterprises: [{ enterprise_id: 3 }] },
  { build_type: 'Nightly' },
])('a request with %j is refused', async (change) => {
  expect((await admin.ask('POST', 'buildmanager', request('ANDROID', change))).status).toBe(400);
});

test('an enterprise’s published data can be downloaded by its administrators', async () => {
  const path = (id: number) => `/api/v1/buildmanager?enterprise.enterprise_id=${id}&downloaddata=true`;
  expect(await filesAt(path(1))).toHaveProperty(['assets/enterprises/1/default_ui_settings/defaultUI.json']);
  expect((await admin.ask('GET', path(3))).status).toBe(403);
});

test('a build that fails says why', async () => {
  await rm(join(client, 'index.html'));
  expect(await built(request('ANDROID'))).toMatchObject({ status: 'FAILED', failure: 'NO_WEB_BUNDLE', build_path: '' });
});
