import type { CallGroup, CallPerson } from './call-record.ts';

/** Socket events of those who are in a call. */
export const conferenceEvents = {
  /** With the room's name. */
  ENTER: 'conference$enter',
  LEAVE: 'conference$leave',
  /** With `to`, a peer's id, and `data`. */
  RELAY: 'conference$relay',
  /** From the server, with `RoomNews`. */
  NEWS: 'conference$news',
} as const;

/** One device in a room. */
export interface Peer {
  readonly id: string;
  readonly user_profile_id: CallPerson;
  readonly joined_at: string;
}

export type RoomNews = { readonly room: string } & (
  | { readonly kind: 'entered'; readonly peers: readonly Peer[] }
  | { readonly kind: 'refused' | 'moved' }
  | { readonly kind: 'joined'; readonly peer: Peer }
  | { readonly kind: 'left'; readonly id: string }
  | { readonly kind: 'relayed'; readonly id: string; readonly data: unknown }
);

export interface IceServer {
  urls: string[];
  username?: string;
  credential?: string;
}

export interface ConferenceService {
  readonly domain: string;
  readonly roomName: string;
  /** Admits to this room only. A self-hosted service that is open to all needs none. */
  readonly token?: string;
}

/** What somebody who may enter a room needs for it. Without `service` the call runs from browser to browser. */
export interface Admission {
  readonly service?: ConferenceService;
  readonly iceServers: IceServer[];
  readonly group?: CallGroup;
  readonly mostParticipants: number;
}
