import type { Actor } from '../../records/actor.ts';
import { digits, flag, lookup, reference, secret, text, datetime } from '../../records/fields.ts';
import { core } from '../../records/record-core.ts';
import type { EnterpriseRef, LookupRef, TenantRecord } from '../../records/references.ts';
import type { Rule } from '../../records/rules.ts';

const BUILD_TYPES = { Demo: 'BUILDS.Demo', Release: 'BUILDS.Release' } as const;
export type BuildStatus = 'QUEUED' | 'BUILDING' | 'COMPLETED' | 'FAILED' | 'EXPIRED';
export const PENDING: readonly BuildStatus[] = ['QUEUED', 'BUILDING'];
export type BuildFailure = 'NO_WEB_BUNDLE' | 'UNKNOWN_PLATFORM' | 'TOOL_FAILED' | 'SERVER_FAULT';

/** A request for the app as a native project, set up for one or more enterprises. */
export interface BuildRequest extends TenantRecord {
  build_type: keyof typeof BUILD_TYPES;
  enterprises: EnterpriseRef[];
  header_title: string;
  app_id: string;
  platform_type: LookupRef;
  git_Project_name: string;
  analytics_tracker_id?: string;
  /** How long the file of a demo build is kept. */
  expiry_in_days?: string;
  /** The key store's password. */
  key_value?: string;
  alias_name?: string;
  alias_password?: string;
  /** The key store itself, in base64. */
  build_signature?: string;
  is_sync_enabled: boolean;
  is_analytics_enabled: boolean;
  show_industries: boolean;
  build_version: string;
  status: BuildStatus;
  failure?: BuildFailure;
  /** What the native tooling reported. */
  failure_detail?: string;
  build_path: string;
  expires_at?: string;
  is_enabled: boolean;
}

export const LARGEST_SIGNATURE = 64 * 1024;
const LONGEST_EXPIRY_DAYS = 3650;

export const releaseValues = ({ enterprise_id, enterprise_name, short_name }: EnterpriseRef) => ({
  enterprises: [{ enterprise_id, enterprise_name, short_name }],
  header_title: short_name,
  app_id: `com.tavrintech.${short_name.toLowerCase()}`,
});

/** Only their files expire; a release is always of one's own enterprise. */
const isDemo = ({ build_type }: Partial<BuildRequest>) => build_type !== 'Release';

const looksLike =
  (field: 'app_id' | 'git_Project_name' | 'header_title', form: RegExp, text: string): Rule<BuildRequest> =>
  ({ [field]: value }) =>
    !value || form.test(value) ? undefined : { text, field };

export const isDownloadable = (
  { status, is_enabled, expires_at }: BuildRequest,
  { now }: Pick<Actor, 'now'>,
): boolean => status === 'COMPLETED' && is_enabled && !(expires_at && new Date(expires_at) <= now);

export const buildFileName = ({ git_Project_name, platform_type, build_version }: BuildRequest): string =>
  `${git_Project_name}-${platform_type.lookup_name.toLowerCase()}-${build_version}.zip`;

export const buildRequest = core<BuildRequest>({
  path: 'buildmanager',
  display: 'header_title',
  search: ['header_title', 'app_id', 'git_Project_name'],
  page: 'BUILD_MANAGER',
  fields: {
    build_type: text({ required: true, options: BUILD_TYPES }),
    enterprises: reference('enterprises', {
      many: true,
      id: 'enterprise_id',
      copy: ['enterprise_name', 'short_name'],
      anyEnterprise: true,
      frozen: true,
      required: isDemo,
    }),
    header_title: text({ required: true, max: 80 }),
    app_id: text({ required: true, max: 80 }),
    platform_type: lookup('PLATFORM_TYPES', { required: true }),
    git_Project_name: text({ required: true, max: 80 }),
    analytics_tracker_id: text({ max: 80 }),
    expiry_in_days: digits({ max: 80, required: isDemo }),
    key_value: secret({ max: 80 }),
    alias_name: text({ max: 80 }),
    alias_password: secret({ max: 80 }),
    build_signature: secret({ max: 2 * LARGEST_SIGNATURE }),
    is_sync_enabled: flag(false),
    is_analytics_enabled: flag(false),
    show_industries: flag(false),
    is_enabled: flag(true),
    build_version: text({ owned: true }),
    status: text({ owned: true }),
    build_path: text({ owned: true }),
    failure: text({ owned: true }),
    failure_detail: text({ owned: true }),
    expires_at: datetime({ owned: true }),
  },
  rules: [
    // These values end up in project files and file names.
    looksLike('app_id', /^[a-z][a-z\d]*(\.[a-z][a-z\d]*)+$/i, 'BUILDS.INVALID_APP_ID'),
    looksLike('git_Project_name', /^[a-z\d][\w.-]*$/i, 'BUILDS.INVALID_PROJECT_NAME'),
    // The native tooling reads "$" as a replacement pattern, and Android a leading "@" or "?" as a resource.
    looksLike('header_title', /^(?![@?])[^$\\\p{Cc}]+$/u, 'BUILDS.INVALID_TITLE'),
    ({ expiry_in_days: days, ...build }) =>
      isDemo(build) && days && !(Number(days) >= 1 && Number(days) <= LONGEST_EXPIRY_DAYS)
        ? { text: 'BUILDS.INVALID_EXPIRY', field: 'expiry_in_days' }
        : undefined,
  ],
  indexed: ['status'],
  tiles: { TOTAL_BUILDS: {}, TOTAL_BUILDS_ENABLED: { is_enabled: true }, TOTAL_BUILDS_DISABLED: { is_enabled: false } },
});
