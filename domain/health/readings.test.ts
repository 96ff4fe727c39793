import { expect, test } from 'vitest';
import { emptySeries, isSeries, MAXTIMESERIESDATA, withReadings } from './band-series.ts';
import { type Frame, pulseIn } from './pulse.ts';
import { bloodPressureIn, heartRateIn } from './sensor-data.ts';

const data = (...bytes: number[]) => new DataView(Uint8Array.from(bytes).buffer);

test('figures of the standard profiles, and none where the sensor has none', () => {
  const rates: [number[], number | undefined][] = [
    [[0x00, 72], 72],
    [[0x01, 0x2c, 0x01], 300],
    [[0x06, 72], 72],
    [[0x04, 72], undefined],
    [[0x00, 0], undefined],
  ];
  for (const [bytes, rate] of rates) expect(heartRateIn(data(...bytes)), String(bytes)).toBe(rate);

  const pressures: [number[], string | undefined][] = [
    [[0x00, 120, 0, 80, 0, 93, 0], '120:80'],
    // 1205 and 805 tenths.
    [[0x00, 0xb5, 0xf4, 0x25, 0xf3, 0, 0], '121:81'],
    [[0x01, 16, 0, 11, 0, 12, 0], '120:83'],
    [[0x00, 0xff, 0x07, 80, 0, 0, 0], undefined],
  ];
  for (const [bytes, pressure] of pressures) expect(bloodPressureIn(data(...bytes)), String(bytes)).toBe(pressure);
});

/** 15 seconds of a finger on the lens, lit by the phone. */
function film(red: (time: number) => number, { green = 20, seconds = 15 } = {}): Frame[] {
  let state = 1;
  // Cameras don't keep their frame rate exactly.
  const random = () => (state = (state * 48271) % 2147483647) / 2147483647;
  return Array.from({ length: seconds * 30 }, (_, index) => {
    const time = 100 + (index + random() * 0.6) / 30;
    return { time, red: red(time) + random() - 0.5, green, blue: 5 };
  });
}
const beating = (rate: number, strength: number) => (time: number) => {
  const phase = (2 * Math.PI * rate * time) / 60;
  return 190 + 15 * Math.exp(-(time - 100)) + strength * (Math.sin(phase) + 0.4 * Math.sin(2 * phase + 1));
};

test('the camera counts beats, and gives no figure without a clear pulse', () => {
  for (const rate of [45, 72, 110, 180]) {
    const found = pulseIn(film(beating(rate, 1)));
    expect(Math.abs((found ?? 0) - rate), `${rate} beats, found ${found}`).toBeLessThanOrEqual(1);
  }
  expect(pulseIn(film(beating(72, 0)))).toBeUndefined();
  expect(pulseIn(film(beating(72, 1), { green: 180 })), 'no finger').toBeUndefined();
  expect(pulseIn(film(beating(72, 1), { seconds: 3 })), 'too short').toBeUndefined();
  expect(pulseIn([])).toBeUndefined();
});

test('a sync adds what is newer than the newest reading of its kind, and the series keep their length', () => {
  const band = { type: 'wristband', name: 'Band', id: 'B1' };
  let series = withReadings(emptySeries(), { ...band, time: 1000, hr: 70, steps: 0 }, 5000);
  series = withReadings(series, { ...band, time: 1000, hr: 99 }, 5000);
  series = withReadings(series, { ...band, steps: 1200 }, 5000);
  const newest = (name: 'HR' | 'STEPS') => series[name].slice(0, 2).map(({ time, value }) => [time, value]);
  expect([newest('HR'), newest('STEPS')]).toEqual([
    [
      [1000, 70],
      [0, ''],
    ],
    [
      [5000, 1200],
      [0, ''],
    ],
  ]);
  expect(series.STEPS).toHaveLength(MAXTIMESERIESDATA);
  expect([isSeries(series), isSeries({ ...series, HR: series.HR.slice(1) }), isSeries(undefined)]).toEqual([
    true,
    false,
    false,
  ]);
});
