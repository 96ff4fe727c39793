/*
 * Records the microphone into a single File. record() waits on a promise that stop() settles,
 * whether stop() is called from outside, by the ticking clock at the time limit, or when the owner
 * is destroyed. The seconds signal follows the recording, and the microphone is released on every
 * way out.
 */
import { DestroyRef, inject, Injectable, signal } from '@angular/core';

export const LONGEST_RECORDING_SECONDS = 60;
/** The first plays everywhere, but not every browser records it. */
const FORMATS = ['audio/mp4;codecs=mp4a.40.2', 'audio/webm', 'audio/mp4', 'audio/ogg'];

/** Records the microphone until it is stopped or the time is up. */
@Injectable()
export class VoiceRecorder {
  readonly #ends = inject(DestroyRef);
  #finish?: (keep: boolean) => void;

  readonly isSupported = 'MediaRecorder' in window && !!navigator.mediaDevices;
  /** Set while it records. */
  readonly seconds = signal<number | undefined>(undefined);

  constructor() {
    // Leaving the page discards the recording, which lets record() run on to its cleanup.
    this.#ends.onDestroy(() => this.stop(false));
  }

  /** Nothing when the recording is discarded; rejects without a microphone. */
  async record(): Promise<File | undefined> {
    const stream = await navigator.mediaDevices.getUserMedia({ audio: true });
    let ticks: ReturnType<typeof setInterval> | undefined;
    try {
      // The permission prompt may outlast the owner, or another recording may have begun
      // meanwhile. The new stream is then given back in the finally block.
      if (this.#ends.destroyed || this.#finish) return undefined;
      const recorder = new MediaRecorder(stream, {
        mimeType: FORMATS.find((type) => MediaRecorder.isTypeSupported(type)),
      });
      // Started without a time slice, the recorder delivers its data in one piece after stop(), so
      // the first event holds it all.
      const data = new Promise<Blob>((resolve) => (recorder.ondataavailable = (event) => resolve(event.data)));
      // Hands the resolver to stop(); its argument becomes the value of keep.
      const kept = new Promise<boolean>((resolve) => (this.#finish = resolve));
      recorder.start();
      this.seconds.set(0);
      ticks = setInterval(() => {
        this.seconds.update((seconds) => seconds! + 1);
        if (this.seconds()! >= LONGEST_RECORDING_SECONDS) this.stop(true);
      }, 1000);
      const keep = await kept;
      recorder.stop();
      const recording = await data;
      const type = recording.type.split(';')[0]!;
      // For example, audio/webm;codecs=opus is cut to audio/webm and gives a name ending in .webm.
      const name = `${Date.now()}.${type === 'audio/mp4' ? 'm4a' : type.split('/')[1]}`;
      return keep && recording.size ? new File([recording], name, { type }) : undefined;
    } finally {
      // Runs after errors too; otherwise the microphone would stay in use.
      for (const track of stream.getTracks()) track.stop();
      clearInterval(ticks);
    }
  }

  stop(keep: boolean): void {
    this.#finish?.(keep);
    // Cleared at once, so a second stop() settles nothing and a new recording may begin.
    this.#finish = undefined;
    this.seconds.set(undefined);
  }
}
