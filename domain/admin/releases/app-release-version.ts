import { flag, text } from '../../records/fields.ts';
import { core } from '../../records/record-core.ts';
import type { StoredRecord } from '../../records/references.ts';

/** The one record that describes the current release of the phone apps. */
export interface AppReleaseVersion extends StoredRecord {
  app_version: string;
  ios_version: string;
  android_version: string;
  ios_url: string;
  android_url: string;
  header_message: string;
  ios_message: string;
  android_message: string;
  ios_maintenance_mode: boolean;
  android_maintenance_mode: boolean;
  is_clear_force_update: boolean;
  is_force_update: boolean;
}

const version = text({ required: true, max: 20 });
const storeLink = text({ required: true, max: 300, format: 'url' });
const message = text({ required: true, max: 300 });

export const appReleaseVersion = core<AppReleaseVersion>({
  path: 'appversion',
  display: 'app_version',
  page: 'APP_RELEASE_VERSION',
  fields: {
    app_version: version,
    ios_version: version,
    android_version: version,
    ios_url: storeLink,
    android_url: storeLink,
    header_message: message,
    ios_message: message,
    android_message: message,
    ios_maintenance_mode: flag(false),
    android_maintenance_mode: flag(false),
    is_clear_force_update: flag(false),
    is_force_update: flag(false),
  },
});
