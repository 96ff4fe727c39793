import { InjectionToken } from '@angular/core';
import { storageKeysEnum } from '../../domain/constants/storage-keys.ts';
import { stored } from './local-storage.ts';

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

/** A third-party chat-bot; it is loaded only when the environment script names one. */
export interface ChatBot {
  /** Where its script is loaded from. */
  script: string;
  /** The name of the element that the script defines, and the settings that it takes as attributes. */
  element: string;
  attributes?: Record<string, string>;
}

interface EnvironmentScript {
  build_json: BuildJson;
  instances: Record<string, Instance>;
  instance: string;
  chat_bot?: ChatBot;
  /** Added by a server that runs without demo content. */
  is_live?: boolean;
  /** Added by the server: what it can't mail stays in its outbox folder. */
  sends_mails?: boolean;
}

const script = (globalThis as unknown as { __env: EnvironmentScript }).__env;
/** Support staff can choose another of the script's instances: its name and its address are stored together. */
const chosen = stored(storageKeysEnum.SELECTED_INSTANCE) ?? '';
const isChosen =
  Object.hasOwn(script.instances, chosen) && script.instances[chosen]!.apiUrl === stored(storageKeysEnum.API_END_POINT);
const instanceName = isChosen ? chosen : script.instance;
const selected = script.instances[instanceName]!;

/** The address of the REST server of the selected instance. */
export const API_END_POINT = new InjectionToken('apiEndPoint', { providedIn: 'root', factory: () => selected.apiUrl });
export const BUILD_JSON = new InjectionToken('buildJosn', { providedIn: 'root', factory: () => script.build_json });
export const IS_LIVE = new InjectionToken('live', { providedIn: 'root', factory: () => script.is_live === true });
/** The instance "demo" stands for whichever server handed out the script. */
const shownName = script.is_live && instanceName === 'demo' ? 'live' : instanceName;
export const INSTANCE_NAME = new InjectionToken('instance', { providedIn: 'root', factory: () => shownName });
export const INSTANCES = new InjectionToken('instances', { providedIn: 'root', factory: () => script.instances });
export const CHAT_BOT = new InjectionToken('chat bot', { providedIn: 'root', factory: () => script.chat_bot });

/** The text that promises a mail, or its `_UNSENT` twin where none can leave. */
export const aboutMail = (key: string): string => (script.sends_mails === false ? `${key}_UNSENT` : key);

export const appConfig = { socketUrl: selected.socketDomainUrl, domainUrl: selected.domainUrl };

/** Compile-time settings: the OAuth clients of the hosted sign-in service. Deployments put their own values here. */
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
  /** The theme that the online store is asked for, and the vendors' own site. "/demostore" exists with demo content only. */
  estore: { theme: 'community', vendorDashboardUrl: '/demostore/vendor-dashboard/' },
  /** Where phones get the app, unless an enterprise names places of its own. The shops' first pages, until it is there. */
  stores: { google_play_store_url: 'https://play.google.com/store/apps', app_store_url: 'https://apps.apple.com/' },
};
