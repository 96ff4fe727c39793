/*
 * Loads the Jitsi Meet script from the service's domain and runs a meeting inside the given
 * element. Loading is shared per domain, so a second start reuses the first one's promise. The
 * meeting's events are passed on to the listener, and the counts come straight from the API.
 * Before the script has loaded and after dispose() there is no API, and the methods fall back to
 * fixed answers.
 */
import type { ConferenceService } from '../../../../domain/messaging/conference.ts';
import type { Conference, ConferenceListener, ParticipantInfo } from './conference.ts';

interface MeetingApi {
  addListener(event: string, listener: (detail: { id: string }) => void): void;
  getParticipantsInfo(): ParticipantInfo[];
  getNumberOfParticipants(): number;
  dispose(): void;
}
type MeetingApiClass = new (domain: string, options: object) => MeetingApi;

/**
 * Holds promises rather than classes, so that starts that overlap wait for the same script tag.
 */
const scripts = new Map<string, Promise<MeetingApiClass>>();

function loadApi(domain: string): Promise<MeetingApiClass> {
  const loading =
    scripts.get(domain) ??
    new Promise<MeetingApiClass>((resolve, reject) => {
      const script = Object.assign(document.createElement('script'), { src: `https://${domain}/external_api.js` });
      const settle = ({ type }: Event) => {
        const api = (globalThis as { JitsiMeetExternalAPI?: MeetingApiClass }).JitsiMeetExternalAPI;
        // A script can load and still not define the API, which counts as a failure as well.
        if (type === 'load' && api) return resolve(api);
        // Forgets the failed attempt, so that the next start tries again instead of getting the
        // same rejection.
        scripts.delete(domain);
        script.remove();
        reject(new Error(`The conference service at ${domain} can't be reached`));
      };
      script.addEventListener('load', settle);
      script.addEventListener('error', settle);
      document.head.append(script);
    });
  scripts.set(domain, loading);
  return loading;
}

/** A meeting of the enterprise's conference service, which draws its own pictures and buttons in a frame. */
export class ServiceConference implements Conference {
  readonly #service: ConferenceService;
  readonly #displayName: string;
  #api?: MeetingApi;
  #ownId?: string;
  #isDisposed = false;

  constructor(service: ConferenceService, displayName: string) {
    this.#service = service;
    this.#displayName = displayName;
  }

  async start(parentNode: HTMLElement, listener: ConferenceListener): Promise<void> {
    const { domain, roomName, token } = this.#service;
    const Api = await loadApi(domain);
    // The call may have ended while the script was loading; a meeting created now would never be
    // disposed.
    if (this.#isDisposed) return;
    const api = (this.#api = new Api(domain, {
      roomName,
      parentNode,
      jwt: token,
      width: '100%',
      height: '100%',
      userInfo: { displayName: this.#displayName },
      configOverwrite: { prejoinConfig: { enabled: false }, disableDeepLinking: true, disableInviteFunctions: true },
    }));
    // Kept so that participantsInfo() can leave this user out. Until this event nobody is
    // filtered.
    api.addListener('videoConferenceJoined', ({ id }) => (this.#ownId = id));
    api.addListener('participantJoined', ({ id }) => listener.participantJoined(id));
    api.addListener('participantLeft', ({ id }) => listener.participantLeft(id));
    // Either event means the end, so the listener must bear being told by both.
    api.addListener('videoConferenceLeft', () => listener.left());
    api.addListener('readyToClose', () => listener.left());
  }

  participantsInfo(): ParticipantInfo[] {
    return this.#api?.getParticipantsInfo().filter(({ participantId }) => participantId !== this.#ownId) ?? [];
  }
  numberOfParticipants(): number {
    // Without an API only this user counts, hence 1.
    return this.#api?.getNumberOfParticipants() ?? 1;
  }

  dispose(): void {
    // Set before anything else, for a start() that is still waiting for the script.
    this.#isDisposed = true;
    this.#api?.dispose();
    this.#api = undefined;
  }
}
