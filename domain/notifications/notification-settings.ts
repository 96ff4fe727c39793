import type { PageKind } from '../constants/pages.ts';
import { object, number } from '../records/fields.ts';
import { core } from '../records/record-core.ts';
import type { TenantRecord } from '../records/references.ts';

/** In the order in which they are stored. */
export const NOTIFIED_MODULES = ['events', 'groups', 'polls', 'surveys', 'projects', 'tournamentevents'] as const;
export type NotifiedModule = (typeof NOTIFIED_MODULES)[number];

export interface ModuleFlags {
  enable: boolean;
  /** Holds for everybody in the enterprise, so only administrators change it. */
  mandatory: boolean;
  email: boolean;
}
export type ModuleMatrix = Record<NotifiedModule, ModuleFlags>;

/** What one person wants to be told of. */
export interface NotificationSettings extends TenantRecord {
  user_profile_id: number;
  notifications_json?: { module_names?: Partial<Record<NotifiedModule, Partial<ModuleFlags>>> };
}

export const notificationSettings = core<NotificationSettings>({
  path: 'notificationsmanager',
  display: 'user_profile_id',
  page: 'NOTIFICATION_SETTINGS',
  owners: ['user_profile_id'],
  fields: { notifications_json: object({ required: true }), user_profile_id: number({ owned: true }) },
  indexed: ['user_profile_id'],
});

export const matrixWith = (flags: (module: NotifiedModule) => ModuleFlags) =>
  Object.fromEntries(NOTIFIED_MODULES.map((module) => [module, flags(module)])) as ModuleMatrix;

/** All eighteen flags of a record; a missing one is off. */
export const matrixOf = (settings?: Pick<NotificationSettings, 'notifications_json'>): ModuleMatrix =>
  matrixWith((module) => {
    const { enable, mandatory, email } = settings?.notifications_json?.module_names?.[module] ?? {};
    return { enable: enable === true, mandatory: mandatory === true, email: email === true };
  });

/** What is mandatory is on, and what is off sends no e-mail. */
export function consistent({ enable, mandatory, email }: ModuleFlags): ModuleFlags {
  const isOn = enable || mandatory;
  return { enable: isOn, mandatory, email: isOn && email };
}

/** What holds for a person: their own choices (everything, without e-mail, until they make any) under the enterprise's. */
export function effectiveMatrix(own?: NotificationSettings, enterprises?: NotificationSettings): ModuleMatrix {
  const chosen = own ? matrixOf(own) : matrixWith(() => ({ enable: true, mandatory: false, email: false }));
  const imposed = matrixOf(enterprises);
  return matrixWith((module) => consistent({ ...chosen[module], mandatory: imposed[module].mandatory }));
}

const MODULE_OF_PAGE: Partial<Record<PageKind, NotifiedModule>> = {
  EVENT: 'events',
  EVENTS: 'events',
  GROUP: 'groups',
  GROUPS: 'groups',
  POLL: 'polls',
  POLLS: 'polls',
  SURVEY: 'surveys',
  SURVEYS: 'surveys',
  PROJECTS: 'projects',
  DONATE_PROJECTS: 'projects',
  IOT_EVENTS: 'tournamentevents',
  TOURNAMENT_EVENTS: 'tournamentevents',
};

/** The row that governs notifications about a page's records. Those without one can't be switched off. */
export const moduleOf = (page: string): NotifiedModule | undefined => MODULE_OF_PAGE[page as PageKind];
