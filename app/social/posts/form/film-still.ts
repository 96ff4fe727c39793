const WIDEST = 960;
const PATIENCE_MS = 5000;

/** An early frame of a film and its proportions; nothing when this browser can't play it. */
export async function filmStill(film: Blob): Promise<{ poster: Blob; ratio: number } | undefined> {
  const video = Object.assign(document.createElement('video'), { muted: true, playsInline: true, preload: 'auto' });
  const hasFrame = new Promise<boolean>((settle) => {
    // The very first frame is often black.
    video.addEventListener('loadedmetadata', () => (video.currentTime = Math.min(0.5, video.duration / 2)));
    video.addEventListener('seeked', () => settle(video.videoWidth > 0));
    video.addEventListener('error', () => settle(false));
    setTimeout(() => settle(false), PATIENCE_MS);
  });
  video.src = URL.createObjectURL(film);
  try {
    if (!(await hasFrame)) return undefined;
    const [ratio, width] = [video.videoWidth / video.videoHeight, Math.min(WIDEST, video.videoWidth)];
    const canvas = new OffscreenCanvas(width, Math.round(width / ratio));
    canvas.getContext('2d')!.drawImage(video, 0, 0, canvas.width, canvas.height);
    return { poster: await canvas.convertToBlob({ type: 'image/jpeg', quality: 0.8 }), ratio };
  } finally {
    URL.revokeObjectURL(video.src);
  }
}
