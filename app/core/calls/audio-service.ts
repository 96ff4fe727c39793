import { Injectable } from '@angular/core';

interface Sound {
  readonly key: string;
  readonly asset: string;
  readonly isNative: boolean;
}

/** The app's named sounds. They share one player, so at most one is heard. */
@Injectable({ providedIn: 'root' })
export class AudioService {
  readonly sounds: Sound[] = [];
  readonly audioPlayer = new Audio();
  readonly forceWebAudio = true;

  preload(key: string, asset: string): void {
    if (this.sounds.some((known) => known.key === key && known.asset === asset)) return;
    this.sounds.push({ key, asset, isNative: false });
    // A player of its own makes the browser fetch the file in advance.
    void new Audio(asset);
  }

  /** Loops a sound until it is stopped. */
  play(key: string): void {
    if (!this.#choose(key)) return;
    this.audioPlayer.loop = true;
    // Browsers block audio until the person has interacted with the page.
    this.audioPlayer.play().catch(() => undefined);
  }

  stop(key: string): void {
    if (this.#choose(key)) this.audioPlayer.pause();
  }

  #choose(key: string): boolean {
    const sound = this.sounds.find((known) => known.key === key);
    if (sound) this.audioPlayer.src = sound.asset;
    return sound !== undefined;
  }
}
