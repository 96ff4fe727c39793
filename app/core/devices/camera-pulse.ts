import { type Frame, pulseIn } from '../../../domain/health/pulse.ts';

/** The pulse needs few pixels. */
const SIZE = 32;

/** Not every phone has a light that can be switched, and some measure well enough without. */
const switchLight = (track: MediaStreamTrack) =>
  track.applyConstraints({ advanced: [{ torch: true } as MediaTrackConstraintSet] }).catch(() => undefined);

/** The mean colours of the picture. */
function colorsOf(picture: CanvasRenderingContext2D): Omit<Frame, 'time'> {
  const { data } = picture.getImageData(0, 0, SIZE, SIZE);
  const sums = [0, 0, 0];
  for (let at = 0; at < data.length; at += 4) for (const color of [0, 1, 2]) sums[color]! += data[at + color]!;
  const [red, green, blue] = sums.map((sum) => sum / SIZE ** 2);
  return { red: red!, green: green!, blue: blue! };
}

async function watch(video: HTMLVideoElement, seconds: number, fps: number): Promise<Frame[]> {
  const canvas = Object.assign(document.createElement('canvas'), { width: SIZE, height: SIZE });
  const picture = canvas.getContext('2d', { willReadFrequently: true })!;
  const frames: Frame[] = [];
  const end = performance.now() + seconds * 1000;
  while (performance.now() < end) {
    await new Promise((resolve) => setTimeout(resolve, 1000 / fps));
    picture.drawImage(video, 0, 0, SIZE, SIZE);
    frames.push({ time: performance.now() / 1000, ...colorsOf(picture) });
  }
  return frames;
}

/** The plug-in's service "HeartBeat" in the web view: the light that a finger on the lens lets through beats. */
export const cameraPulse = {
  async take({ args: [seconds, fps] }: { args: readonly [seconds: number, fps: number] }): Promise<{ value: number }> {
    const stream = await navigator.mediaDevices.getUserMedia({
      video: { facingMode: 'environment', frameRate: { ideal: fps } },
    });
    try {
      await switchLight(stream.getVideoTracks()[0]!);
      const video = Object.assign(document.createElement('video'), { muted: true, playsInline: true });
      video.srcObject = stream;
      await video.play();
      const value = pulseIn(await watch(video, seconds, fps));
      if (value === undefined) throw new Error('No clear pulse');
      return { value };
    } finally {
      for (const track of stream.getTracks()) track.stop();
    }
  },
};
