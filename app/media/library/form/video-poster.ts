const WIDEST = 960;
const PATIENCE_MS = 10_000;
/** First frames are often black. */
const FRAME_AT_SECONDS = 1;

/** A frame of a video as JPEG; nothing when this browser can't decode the video. */
export function posterOf(file: Blob): Promise<Blob | null> {
  const video = document.createElement('video');
  const url = URL.createObjectURL(file);
  let timer: ReturnType<typeof setTimeout>;
  return new Promise<Blob | null>((resolve) => {
    timer = setTimeout(() => resolve(null), PATIENCE_MS);
    video.addEventListener('error', () => resolve(null));
    video.addEventListener(
      'loadedmetadata',
      () => (video.currentTime = Math.min(FRAME_AT_SECONDS, video.duration / 2)),
    );
    video.addEventListener('seeked', () => {
      if (!video.videoWidth) return resolve(null);
      const scale = Math.min(1, WIDEST / video.videoWidth);
      const canvas = document.createElement('canvas');
      [canvas.width, canvas.height] = [video.videoWidth * scale, video.videoHeight * scale];
      canvas.getContext('2d')!.drawImage(video, 0, 0, canvas.width, canvas.height);
      canvas.toBlob(resolve, 'image/jpeg', 0.85);
    });
    Object.assign(video, { muted: true, playsInline: true, preload: 'auto', src: url });
  }).finally(() => {
    clearTimeout(timer);
    video.removeAttribute('src');
    video.load();
    URL.revokeObjectURL(url);
  });
}
