import { createHmac, createPrivateKey } from 'node:crypto';
import { SignJWT } from 'jose';
import { configOption } from '../../../domain/admin/config/config-option.ts';
import { firstGeneralSettings, type GeneralConfigOptions } from '../../../domain/admin/config/general-settings.ts';
import { callConstantsEnum } from '../../../domain/constants/calls.ts';
import { configOptionNamesEnum } from '../../../domain/constants/config-options.ts';
import type { CallRecord } from '../../../domain/messaging/call-record.ts';
import { idOf } from '../../../domain/messaging/call-rules.ts';
import type { Admission, ConferenceService, IceServer } from '../../../domain/messaging/conference.ts';
import { fullName } from '../../../domain/records/person.ts';
import { groupLimits } from '../../../domain/social/groups/group-limits.ts';
import { badRequest, notAllowed, Refusal } from '../../engine/http/refusal.ts';
import { mayActIn } from '../../engine/session/caller.ts';
import { unseal } from '../../engine/session/secrets.ts';
import type { Work } from '../../engine/work.ts';
import { talkingGroupIdsOf } from '../../social/index.ts';
import { reachablePeople } from '../reachable-people.ts';
import { isIn, latestCall } from './call-log.ts';
import { inRoom } from './call-rooms.ts';

type Options = Partial<GeneralConfigOptions>;

const LIFETIME_SECONDS = 12 * 3600;
const secondsOf = (now: Date) => Math.floor(now.getTime() / 1000);

/** "*" in a token stands for all rooms, and ":" ends the room in a notification. */
export const isRoom = (value: unknown): value is string => typeof value === 'string' && /^[^\s*:/]{1,200}$/.test(value);

export function roomIn(value: unknown): string {
  if (!isRoom(value)) throw badRequest('Which room?');
  return value;
}

/** The general settings of an enterprise that has calls switched on. */
export async function callSettings(work: Work, enterpriseId: number): Promise<Options> {
  const option = await work.records.first(configOption, {
    all: [
      { path: 'enterprise.enterprise_id', is: enterpriseId },
      { path: 'configoption_name', is: configOptionNamesEnum.GENERAL_SETTINGS },
    ],
  });
  const { generalConfigOptions = {} } = (option?.configoption_json ?? firstGeneralSettings) as {
    generalConfigOptions?: Options;
  };
  if (!groupLimits(generalConfigOptions).voiceCallEnabled)
    throw notAllowed('Calls are switched off', 'REFUSALS.CALLS_OFF');
  return generalConfigOptions;
}

/** Those of these people whom the caller may ring, or signal to, in a call. */
export const reachableIn = (work: Work, call: CallRecord | undefined, profileIds: readonly number[]) =>
  reachablePeople(work, profileIds, call?.group?.group_id);

/**
 * A call is for the members of its group, and for its participants as long as they may turn to one of the others. A room
 * without a record, such as an online event's, is for those who know its name, in the enterprise of whoever came first.
 * Gives the enterprise whose settings hold.
 */
export async function checkEntry(work: Work, room: string, call: CallRecord | undefined): Promise<number> {
  const { caller, server } = work;
  if (!call) {
    const host = inRoom(server, room)[0]?.[1].enterpriseId ?? caller.enterprise.enterprise_id;
    if (!mayActIn(caller, host)) throw notAllowed();
    return host;
  }
  const isOfGroup = call.group && (await talkingGroupIdsOf(work)).includes(call.group.group_id);
  const mayJoin = async () =>
    isIn(call, caller.profileId) && (await reachableIn(work, call, call.participants.map(idOf))).length > 0;
  if (!isOfGroup && !(await mayJoin())) throw notAllowed();
  return call.enterprise.enterprise_id;
}

/** TURN servers check the credential against the secret that they share with this server. */
function iceServers({ server, caller, now }: Work): IceServer[] {
  const { stunUrls, turnUrls, turnSecret } = server.settings.calls;
  const username = `${secondsOf(now) + LIFETIME_SECONDS}:${caller.profileId}`;
  const credential = createHmac('sha1', turnSecret).update(username).digest('base64');
  return [{ urls: [...stunUrls] }, { urls: [...turnUrls], username, credential }].filter(({ urls }) => urls.length);
}

function hostedKey(work: Work, options: Options) {
  try {
    const open = (sealed = '') => unseal(sealed, work.server.signingKey);
    return { key: createPrivateKey(open(options.jaas_private_key)), id: open(options.jaas_private_key_id) };
  } catch {
    throw new Refusal(409, 'The private key of the conference service is missing or unreadable');
  }
}

/** The service's script runs with the session of everybody in the call, so the operator must trust its domain. */
function trusted({ server }: Work, domain: string): string {
  if ([callConstantsEnum.COMMON_DOMAINE, ...server.settings.calls.conferenceDomains].includes(domain.toLowerCase()))
    return domain;
  throw new Refusal(409, 'The conference service is not among the CONFERENCE_DOMAINS of this installation');
}

async function serviceOf(work: Work, options: Options, room: string): Promise<ConferenceService | undefined> {
  const { caller, now, server } = work;
  const domain = options.jitsi_domain_url?.trim().replace(/^https?:\/\/|(?<!\/)\/+$/g, '');
  const user = { id: String(caller.profileId), name: fullName(caller.person) };
  // The services know rooms in lower case only.
  const name = room.toLowerCase();
  const claims = new SignJWT({ room: name, context: { user } })
    .setAudience('jitsi')
    .setNotBefore(secondsOf(now) - 60)
    .setExpirationTime(secondsOf(now) + LIFETIME_SECONDS);

  const appKey = options.jaas_service && options.jaas_app_key;
  if (appKey) {
    const { key, id } = hostedKey(work, options);
    const kid = id.includes('/') ? id : `${appKey}/${id}`;
    claims.setProtectedHeader({ alg: 'RS256', typ: 'JWT', kid }).setIssuer('chat').setSubject(appKey);
    return {
      domain: trusted(work, domain || callConstantsEnum.COMMON_DOMAINE),
      roomName: `${appKey}/${name}`,
      token: await claims.sign(key),
    };
  }
  if (!options.jitsi_service || !domain) return undefined;
  const { conferenceAppId, conferenceSecret } = server.settings.calls;
  claims.setProtectedHeader({ alg: 'HS256', typ: 'JWT' }).setIssuer(conferenceAppId).setSubject(domain);
  const token = conferenceSecret && (await claims.sign(Buffer.from(conferenceSecret)));
  return { domain: trusted(work, domain), roomName: name, token };
}

/** The call's enterprise decides where it is held, so that people of different enterprises meet in one place. */
export async function admit(work: Work, room: string): Promise<Admission> {
  const call = await latestCall(work, room);
  const options = await callSettings(work, await checkEntry(work, room, call));
  return {
    service: await serviceOf(work, options, room),
    iceServers: iceServers(work),
    group: call?.group,
    mostParticipants: groupLimits(options).maxLimit,
  };
}
