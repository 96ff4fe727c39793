/** What the camera saw at one moment: the mean of each colour, 0 to 255. */
export interface Frame {
  /** In seconds. */
  readonly time: number;
  readonly red: number;
  readonly green: number;
  readonly blue: number;
}

const SLOWEST = 40;
const FASTEST = 200;
const MIN_SECONDS = 5;
/** How far the strongest frequency stands out of the others; noise stays far below. */
const CLEAR_PEAK = 20;

const mean = (values: readonly number[]) => values.reduce((sum, value) => sum + value, 0) / values.length;

/** A finger on the lens lets only red light through. */
const isFinger = (frames: readonly Frame[]) => {
  const [red, green, blue] = (['red', 'green', 'blue'] as const).map((color) => mean(frames.map((one) => one[color])));
  return red! > 1.5 * Math.max(green!, blue!);
};

/** Beats per minute; nothing when the frames show no clear pulse. */
export function pulseIn(frames: readonly Frame[]): number | undefined {
  const first = frames[0]?.time ?? 0;
  const seconds = (frames.at(-1)?.time ?? 0) - first;
  if (seconds < MIN_SECONDS || !isFinger(frames)) return undefined;

  // Pressing harder or lighter changes the brightness slowly: the mean of the second around each frame goes.
  const waves = frames.map(({ time, red }) => ({
    time,
    wave: red - mean(frames.filter((other) => Math.abs(other.time - time) <= 0.75).map((other) => other.red)),
  }));
  const strengths = Array.from({ length: FASTEST - SLOWEST + 1 }, (_, index) => {
    let [cosine, sine] = [0, 0];
    for (const { time, wave } of waves) {
      const angle = (2 * Math.PI * (SLOWEST + index) * time) / 60;
      // Without this fade in and out, the ends would look like frequencies of their own.
      const weight = wave * Math.sin((Math.PI * (time - first)) / seconds) ** 2;
      cosine += weight * Math.cos(angle);
      sine += weight * Math.sin(angle);
    }
    return cosine ** 2 + sine ** 2;
  });
  const highest = strengths.indexOf(Math.max(...strengths));
  const usual = strengths.toSorted((a, b) => a - b)[strengths.length >> 1]!;
  const isAtEdge = highest === 0 || highest === strengths.length - 1;
  return isAtEdge || !(strengths[highest]! > CLEAR_PEAK * usual) ? undefined : SLOWEST + highest;
}
