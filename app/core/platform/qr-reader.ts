import { Injectable } from '@angular/core';

/** Larger frames take longer to search and read no better. */
const LONGEST_SIDE = 960;

/** Reads QR codes from the camera, in the installed app as in a browser. */
@Injectable({ providedIn: 'root' })
export class QrReader {
  /**
   * Shows the rear camera in the video until it sees a code, and gives the code's text; nothing when `stop` ends it.
   * Rejects with the browser's "NotAllowedError" when the camera is refused.
   */
  async scan(video: HTMLVideoElement, stop: AbortSignal): Promise<string | undefined> {
    const { decodeQR } = await import('qr/decode.js');
    const stream = await navigator.mediaDevices.getUserMedia({ video: { facingMode: 'environment' } });
    const stopped = new Promise<void>((resolve) => stop.addEventListener('abort', () => resolve(), { once: true }));
    const canvas = document.createElement('canvas').getContext('2d', { willReadFrequently: true })!;
    try {
      video.srcObject = stream;
      while (!stop.aborted) {
        await Promise.race([stopped, nextFrame(video)]);
        if (stop.aborted) break;
        const frame = frameOf(video, canvas);
        try {
          return decodeQR(frame);
        } catch {
          // The decoder throws for every frame without a code.
        }
      }
      return undefined;
    } finally {
      for (const track of stream.getTracks()) track.stop();
      video.srcObject = null;
    }
  }
}

/** Some browsers don't say when the camera has a new one. */
const nextFrame = (video: Partial<HTMLVideoElement>) =>
  new Promise((resolve) => video.requestVideoFrameCallback?.(resolve) ?? requestAnimationFrame(resolve));

function frameOf(video: HTMLVideoElement, drawing: CanvasRenderingContext2D): ImageData {
  const scale = Math.min(1, LONGEST_SIDE / Math.max(video.videoWidth, video.videoHeight));
  const width = (drawing.canvas.width = Math.round(video.videoWidth * scale));
  const height = (drawing.canvas.height = Math.round(video.videoHeight * scale));
  drawing.drawImage(video, 0, 0, width, height);
  return drawing.getImageData(0, 0, width, height);
}
