import { inject } from '@angular/core';
import { TranslateService } from '@ngx-translate/core';
import {
  buildFileName,
  type BuildRequest,
  buildRequest,
  isDownloadable,
  LARGEST_SIGNATURE,
  PENDING,
  releaseValues,
} from '../../../domain/admin/builds/build-request.ts';
import { AuthService } from '../../core/rest/auth-service.ts';
import { saveFile } from '../../core/save-file.ts';
import type { FormContext } from '../../framework/forms/form-context.ts';
import { shown } from '../../framework/forms/form-field.ts';
import { inSection } from '../../framework/kinds/in-section.ts';
import { kind } from '../../framework/kinds/kind.ts';
import { whileAnyRow } from '../../framework/lists/polling.ts';

type Context = FormContext<BuildRequest>;

const isRelease = ({ values }: Context) => values.build_type === 'Release';
const translated = (key: string) => inject(TranslateService).instant(key) as string;
const download = (path: string) => inject(AuthService).read<Blob>(path, { as: 'blob' });

async function encoded(file: unknown): Promise<string> {
  if (!(file instanceof File)) return '';
  return btoa(Array.from(new Uint8Array(await file.arrayBuffer()), (byte) => String.fromCharCode(byte)).join(''));
}

export const buildRequests = kind(buildRequest, {
  title: 'COMMON_PAGE_TITLES.BUILD_MANAGER',
  base: '/admin/buildmanager',
  fields: {
    status: { ...shown<BuildRequest>('COMMON_FIELDS.STATUS', ({ values }) => `BUILDS.${values.status}`), in: ['view'] },
    build_version: { label: 'NEW_VARIABLES.BUILD_VERSION', in: ['view'] },
    expires_at: {
      label: 'BUILDS.KEPT_UNTIL',
      view: { format: 'date' },
      in: ['view'],
      when: ({ values }) => !!values.expires_at,
    },
    failure: {
      ...shown<BuildRequest>('COMMON_FIELDS.REASON', ({ values }) =>
        `${translated(`BUILDS.${values.failure}`)} ${values.failure_detail ?? ''}`.trim(),
      ),
      wide: true,
      in: ['view'],
      when: ({ values }) => !!values.failure,
    },
    build_type: {
      label: 'NEW_VARIABLES.BUILD_TYPE',
      control: 'radio',
      wide: true,
      changed: (context) =>
        isRelease(context) ? releaseValues(context.enterprise) : { enterprises: [], header_title: '', app_id: '' },
    },
    enterprises: {
      label: 'COMMON_PAGE_TITLES.ENTERPRISES',
      locked: isRelease,
      query: () => [['actable', true]],
    },
    platform_type: { label: 'NEW_VARIABLES.PLATFORM_TYPE' },
    git_Project_name: { label: 'NEW_VARIABLES.GIT_PROJECT_NAME' },
    header_title: { label: 'NEW_VARIABLES.HEADER_TITLE' },
    app_id: { label: 'NEW_VARIABLES.APP_ID' },
    expiry_in_days: { label: 'NEW_VARIABLES.EXPIRY_IN_DAYS', when: (context) => !isRelease(context) },
    ...inSection<BuildRequest>('BUILDS.OPTIONS', {
      is_sync_enabled: { label: 'NEW_VARIABLES.IS_SYNC_ENABLED' },
      show_industries: { label: 'NEW_VARIABLES.SHOW_INDUSTRIES' },
      is_analytics_enabled: { label: 'NEW_VARIABLES.ENABLE_ANALYTICS' },
      analytics_tracker_id: {
        label: 'NEW_VARIABLES.ANALYTICS_TRACKER_ID',
        when: ({ values }) => !!values.is_analytics_enabled,
      },
    }),
    ...inSection<BuildRequest>('BUILDS.SIGNING', {
      key_value: { label: 'NEW_VARIABLES.KEY_STORE_PASSWORD', when: isRelease },
      alias_name: { label: 'NEW_VARIABLES.ALIAS_NAME', when: isRelease },
      alias_password: { label: 'NEW_VARIABLES.KEY_PASSWORD', when: isRelease },
      $signature: {
        label: 'NEW_VARIABLES.BUILD_SIGNATURE',
        control: 'file',
        maxSize: LARGEST_SIGNATURE,
        in: ['create'],
        when: isRelease,
        changed: async ({ values }) => ({ build_signature: await encoded(values['$signature']) }),
        send: ({ values }) => ({ build_signature: values.build_signature }),
      },
      build_signature: { label: 'NEW_VARIABLES.BUILD_SIGNATURE', in: ['view'], when: isRelease },
      $unsigned: {
        ...shown<BuildRequest>('COMMON_FIELDS.NOTES', () => 'BUILDS.UNSIGNED'),
        wide: true,
        when: isRelease,
      },
    }),
  },
  actions: {
    EDIT: { only: 'sheet' },
    VIEW: { sheet: false },
    DOWNLOAD: {
      when: isDownloadable,
      download: async (build) => ({ data: await download(build.build_path), name: buildFileName(build) }),
      view: true,
    },
    CHECKBOX: { only: 'table' },
  },
  list: {
    columns: 'getBuildManagerColumnHeaders',
    allEnterprises: true,
    cells: {
      build_type: ({ build_type }) => translated(`BUILDS.${build_type}`),
      enterprises_short_name: ({ enterprises }) => enterprises.map(({ short_name }) => short_name).join(', '),
      status: ({ status }) => translated(`BUILDS.${status}`),
    },
    lines: ['header_title', ['build_type', 'platform_type', 'build_version'], 'status'],
    links: ['header_title'],
    tiles: true,
    track: 'BUILDMANAGER_LIST',
    empty: 'BUILDS.EMPTY',
    header: {
      DOWNLOAD: {
        label: 'BUILDS.DOWNLOAD_DATA',
        icon: 'file-zipper',
        run: async ({ enterprise: { enterprise_id: id } }) =>
          saveFile(
            await download(`api/v1/buildmanager?enterprise.enterprise_id=${id}&downloaddata=true`),
            `enterprise-${id}-data.zip`,
          ),
      },
    },
    live: whileAnyRow<BuildRequest>(({ status }) => PENDING.includes(status)),
  },
  create: {
    track: 'BUILDMANAGER_CREATE',
    start: () => ({ build_type: 'Demo', expiry_in_days: '30' }),
    codes: { QUEUE_FULL: 'BUILDS.QUEUE_FULL' },
    exit: 'list',
  },
  view: { track: 'BUILDMANAGER_VIEW', title: ({ git_Project_name }) => git_Project_name },
});
