import { computed, signal } from '@angular/core';

export const KINDS = ['audio', 'video'] as const;
export type MediaKind = (typeof KINDS)[number];

/** Each device sends a copy to every other one, so the picture is kept small. */
const WANTED = {
  audio: { echoCancellation: true, noiseSuppression: true },
  video: { facingMode: 'user', width: { ideal: 640 }, height: { ideal: 480 }, frameRate: { ideal: 24 } },
} satisfies MediaStreamConstraints;

/** The user's microphone and camera. One that is switched off is released, so that its light goes out. */
export class OwnMedia {
  readonly tracks = signal<Partial<Record<MediaKind, MediaStreamTrack>>>({});
  readonly picture = computed(() => {
    const { video } = this.tracks();
    return video ? new MediaStream([video]) : null;
  });
  readonly #changed: () => void;
  #isClosed = false;

  constructor(changed: () => void) {
    this.#changed = changed;
  }

  /** Takes what the device has and allows: a call goes on without a camera, and even without a microphone. */
  async open(): Promise<void> {
    if (!(await this.#take(WANTED)) && !(await this.#take({ audio: WANTED.audio })))
      await this.#take({ video: WANTED.video });
  }

  /** False when the device refuses. */
  async toggle(kind: MediaKind): Promise<boolean> {
    if (!this.tracks()[kind]) return this.#take({ [kind]: WANTED[kind] });
    this.#set(kind, undefined);
    return true;
  }

  close(): void {
    this.#isClosed = true;
    for (const kind of KINDS) this.tracks()[kind]?.stop();
  }

  async #take(constraints: MediaStreamConstraints): Promise<boolean> {
    try {
      for (const track of (await navigator.mediaDevices.getUserMedia(constraints)).getTracks()) {
        const kind = track.kind as MediaKind;
        // Such as a headset that is unplugged.
        track.addEventListener('ended', () => this.#set(kind, undefined));
        if (this.#isClosed) track.stop();
        else this.#set(kind, track);
      }
      return true;
    } catch {
      return false;
    }
  }

  #set(kind: MediaKind, track: MediaStreamTrack | undefined): void {
    this.tracks()[kind]?.stop();
    this.tracks.update((tracks) => ({ ...tracks, [kind]: track }));
    this.#changed();
  }
}
