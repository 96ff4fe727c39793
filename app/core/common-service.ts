import { inject, InjectionToken, type Type } from '@angular/core';
import { Analytics } from './analytics.ts';
import { CallService } from './calls/call-service.ts';
import { ConfigurationService } from './configuration/configuration-service.ts';
import { EnterpriseLook } from './configuration/enterprise-look.ts';
import { LookupNames } from './configuration/lookup-names.ts';
import { PublishedFiles } from './configuration/published-files.ts';
import { DatesService } from './dates/dates-service.ts';
import { MenuCounts } from './menu-counts.ts';
import { PageNavigation } from './navigation/page-navigation.ts';
import { InAppNotices } from './notices/in-app-notices.ts';
import { DeviceFacts } from './platform/device-facts.ts';
import { StatusBar } from './platform/status-bar.ts';
import { RecordLookups } from './records/record-lookups.ts';
import { RecordTexts } from './records/record-texts.ts';
import { Spreadsheets } from './records/spreadsheets.ts';
import { AccountGate } from './rights/account-gate.ts';
import { RightsService } from './rights/rights-service.ts';
import { Screen } from './screen.ts';
import { SessionService } from './session/session-service.ts';
import { MediaUrls } from './sync/media-urls.ts';
import { PageCacheSettings } from './sync/page-cache-settings.ts';
import { SyncDecisions } from './sync/sync-decisions.ts';
import { TextForms } from './texts/text-forms.ts';
import { ThemeService } from './themes/theme-service.ts';
import { RegistrationLookups } from './users/registration-lookups.ts';

const SERVICES = [
  AccountGate,
  Analytics,
  CallService,
  ConfigurationService,
  DatesService,
  DeviceFacts,
  EnterpriseLook,
  InAppNotices,
  LookupNames,
  MediaUrls,
  MenuCounts,
  PageCacheSettings,
  PageNavigation,
  PublishedFiles,
  RecordLookups,
  RecordTexts,
  RegistrationLookups,
  RightsService,
  Screen,
  SessionService,
  Spreadsheets,
  StatusBar,
  SyncDecisions,
  TextForms,
  ThemeService,
] as const;

type Services = InstanceType<(typeof SERVICES)[number]>;
type All<Union> = (Union extends unknown ? (one: Union) => void : never) extends (all: infer Each) => void
  ? Each
  : never;

/**
 * A facade that delegates to the core services. Prefer injecting the single service that you need; the core itself does
 * not use this class.
 */
export type CommonService = All<Services>;
export const CommonService = new InjectionToken<CommonService>('commonService', {
  providedIn: 'root',
  factory: () => {
    const services = SERVICES.map((service) => inject<object>(service as Type<object>));
    const owner = (name: string | symbol) => services.find((service) => name in service);
    return new Proxy({} as CommonService, {
      get: (_face, name) => {
        const service = owner(name);
        const member = service && (Reflect.get(service, name, service) as unknown);
        return typeof member === 'function' ? (member.bind(service) as unknown) : member;
      },
      set: (_face, name, value) => {
        const service = owner(name);
        return service !== undefined && Reflect.set(service, name, value, service);
      },
      has: (_face, name) => owner(name) !== undefined,
    });
  },
});
