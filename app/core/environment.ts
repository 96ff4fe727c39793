import { InjectionToken } from '@angular/core';

/** The choices that operators make in the environment script. */
export interface BuildJson {
  enterprise_id: string;
  enterprise_name: string;
  short_name: string;
  S3URL: string;
  load_landing_page_without_login: boolean;
  is_guest_user_link_enable: boolean;
  is_sync_enable: boolean;
  is_registration_link_enable: boolean;
  is_all_enterprises_link_enable: boolean;
  notification_count_interval: number;
  show_header_languages_list: boolean;
}

/** One server installation; every address ends in "/". */
export interface Instance {
  apiUrl: string;
  domainUrl: string;
  socketDomainUrl: string;
}

interface EnvironmentScript {
  build_json: BuildJson;
  instances: Record<string, Instance>;
  instance: string;
}

const script = (globalThis as unknown as { __env: EnvironmentScript }).__env;
const selected = script.instances[script.instance]!;

/** The address of the REST server of the selected instance. */
export const API_END_POINT = new InjectionToken('apiEndPoint', { providedIn: 'root', factory: () => selected.apiUrl });
export const BUILD_JSON = new InjectionToken('buildJosn', { providedIn: 'root', factory: () => script.build_json });
export const INSTANCE_NAME = new InjectionToken('instance', { providedIn: 'root', factory: () => script.instance });

export const appConfig = { socketUrl: selected.socketDomainUrl, domainUrl: selected.domainUrl };

/** What is compiled into the app: the clients of the hosted sign-in service. Deployments put their own values here. */
export const environment = {
  production: true,
  webauth: {
    clientID: 'webClient0000000000000000000000A',
    domain: 'sign-in.example.org',
    audience: 'http://localhost:8100/',
    scope: 'openid profile email',
  },
  mobileauth: {
    clientID: 'mobileClient00000000000000000000',
    domain: 'sign-in.example.org',
    audience: 'http://localhost:8100/',
    callbackURL: 'http://localhost:8100/callback',
    scope: 'openid profile email',
    packageIdentifier: 'org.example.community',
  },
};
