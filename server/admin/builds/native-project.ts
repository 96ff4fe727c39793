import { execFile } from 'node:child_process';
import { existsSync } from 'node:fs';
import { appendFile, cp, mkdtemp, readFile, rm, writeFile } from 'node:fs/promises';
import { tmpdir } from 'node:os';
import { join } from 'node:path';
import { promisify } from 'node:util';
import type { BuildFailure, BuildRequest } from '../../../domain/admin/builds/build-request.ts';
import { escapeMarkup } from '../../../domain/records/phone-list-lines.ts';
import { FileStore } from '../../engine/files/file-store.ts';
import { installationOf } from '../../engine/http/page-policy.ts';
import { publishedFolder } from '../../engine/publisher/published-paths.ts';
import type { Server } from '../../engine/server.ts';
import { filesBelow } from '../publishing/snapshots.ts';
import { enterpriseData, zipped } from './enterprise-data.ts';
import { NATIVE_PLATFORMS } from './native-platforms.ts';

const ROOT = join(import.meta.dirname, '../../..');
const MODULES = join(ROOT, 'node_modules');
const TOOL = join(MODULES, '@capacitor/cli/bin/capacitor');
/** Only hangs take so long, also on a small server that is busy. */
const TOOL_TIMEOUT_MS = 400_000;
const LONGEST_DETAIL = 600;

export class BuildFailed extends Error {
  readonly failure: BuildFailure;

  constructor(failure: BuildFailure, detail = '') {
    super(detail);
    this.failure = failure;
  }
}

interface Manifest {
  readonly version: string;
  readonly dependencies?: Readonly<Record<string, string>>;
  /** Marks a plugin. */
  readonly capacitor?: object;
}

const manifestOf = async (folder: string) =>
  JSON.parse(await readFile(join(folder, 'package.json'), 'utf8')) as Manifest;
const writeJson = (file: string, content: object) => writeFile(file, `${JSON.stringify(content, null, 2)}\n`);

/** Overrides the environment script: an installed app has no origin of its own to find the server by. */
function environmentOf(build: BuildRequest, { settings }: Server): string {
  const only = build.enterprises.length === 1 ? build.enterprises[0] : undefined;
  const { publicUrl } = settings;
  const buildJson = {
    enterprise_id: only ? String(only.enterprise_id) : '',
    enterprise_name: build.header_title,
    short_name: only?.short_name ?? build.header_title,
    S3URL: publicUrl,
    load_landing_page_without_login: !build.show_industries,
    is_all_enterprises_link_enable: build.show_industries,
    is_sync_enable: build.is_sync_enabled,
    analytics_tracker_id: (build.is_analytics_enabled && build.analytics_tracker_id) || '',
  };
  const installation = {
    instances: { demo: { apiUrl: publicUrl, domainUrl: publicUrl, socketDomainUrl: publicUrl } },
    instance: 'demo',
    ...installationOf(settings),
  };
  return `
Object.assign(window.__env.build_json, ${JSON.stringify(buildJson)});
Object.assign(window.__env, ${JSON.stringify(installation)});
`;
}

/** Android's health store leads to this page, and runs no scripts there. */
async function addPrivacyPage(www: string): Promise<void> {
  const texts = await readFile(join(www, 'assets/i18n/en.json'), 'utf8');
  const { POLICIES: policies } = JSON.parse(texts) as { POLICIES: { PRIVACY_TEXT: string } };
  const page = `<!doctype html>
<html lang="en">
  <head>
    <meta charset="utf-8" />
    <meta name="viewport" content="width=device-width, initial-scale=1" />
  </head>
  <body style="margin: 64px 24px; font-family: sans-serif; white-space: pre-line">${escapeMarkup(policies.PRIVACY_TEXT)}</body>
</html>
`;
  await writeFile(join(www, 'privacypolicy.html'), page);
}

async function addWebBundle(www: string, build: BuildRequest, server: Server): Promise<void> {
  const { clientFolder } = server.settings;
  if (!existsSync(join(clientFolder, 'index.html'))) throw new BuildFailed('NO_WEB_BUNDLE');
  // Android's packager takes a precompressed copy for a duplicate.
  await cp(clientFolder, www, { recursive: true, dereference: true, filter: (path) => !/\.(br|gz)$/.test(path) });
  await appendFile(join(www, 'env.js'), environmentOf(build, server));
  await addPrivacyPage(www);
  const bundle = new FileStore(www);
  for (const id of new Set([0, ...build.enterprises.map(({ enterprise_id }) => enterprise_id)])) {
    const files = await enterpriseData(server, id);
    for (const [path, data] of files) await bundle.write(path, data);
    // The first start shows the splash picture before the app knows its server.
    const splash = files.get(`${publishedFolder(id)}/splash_screen.json`);
    const { image } = JSON.parse(String(splash ?? '{}')) as { image?: string };
    const picture = image && (await server.publicFiles.read(image));
    if (picture) await bundle.write(image, picture);
  }
}

/** The native projects refer to these packages by relative paths, so they travel with them. */
async function addPackages(project: string, platform: string, build: BuildRequest): Promise<void> {
  const dependencies: Record<string, string> = {};
  for (const name of Object.keys((await manifestOf(ROOT)).dependencies ?? {})) {
    const { version, capacitor } = await manifestOf(join(MODULES, name));
    if (!capacitor && name !== '@capacitor/core' && name !== `@capacitor/${platform}`) continue;
    await cp(join(MODULES, name), join(project, 'node_modules', name), { recursive: true, dereference: true });
    dependencies[name] = version;
  }
  const name = build.git_Project_name.toLowerCase();
  await writeJson(join(project, 'package.json'), { name, version: build.build_version, private: true, dependencies });
}

/** Runs without a shell and without the server's environment. What was typed reaches the tool in its settings file only. */
async function runTool(command: 'add' | 'sync', platform: string, project: string, home: string): Promise<void> {
  const options = { cwd: project, env: { CI: '1', HOME: home, NO_COLOR: '1' }, timeout: TOOL_TIMEOUT_MS };
  try {
    await promisify(execFile)(process.execPath, [TOOL, command, platform], options);
  } catch (error) {
    const { stderr = '', stdout = '' } = error as { stderr?: string; stdout?: string };
    const said = (stderr || stdout).replaceAll(home, '').replaceAll(ROOT, '').trim();
    throw new BuildFailed('TOOL_FAILED', said.slice(0, LONGEST_DETAIL));
  }
}

/** The zip of a native project that is ready to build. It holds nothing of the signing data. */
export async function nativeProject(build: BuildRequest, server: Server): Promise<Buffer> {
  const platform = NATIVE_PLATFORMS.get(build.platform_type.lookup_name);
  if (!platform) throw new BuildFailed('UNKNOWN_PLATFORM');
  const scratch = new FileStore(await mkdtemp(join(tmpdir(), 'app-build-')));
  const project = join(scratch.folder, 'project');
  try {
    await addWebBundle(join(project, 'www'), build, server);
    await addPackages(project, platform.name, build);
    await writeJson(join(project, 'capacitor.config.json'), {
      appId: build.app_id,
      appName: build.header_title,
      webDir: 'www',
    });
    await runTool('add', platform.name, project, scratch.folder);
    await runTool('sync', platform.name, project, scratch.folder);
    for (const [path, text] of Object.entries(platform.added ?? {})) await writeFile(join(project, path), text);
    for (const [path, change] of Object.entries(platform.changes(build.build_version)))
      await writeFile(join(project, path), change(await readFile(join(project, path), 'utf8')));

    const files = new Map<string, Buffer>();
    for (const path of await filesBelow(scratch, 'project'))
      files.set(`${build.git_Project_name}/${path}`, await readFile(join(project, path)));
    return await zipped(files);
  } finally {
    await rm(scratch.folder, { recursive: true, force: true });
  }
}
