import { registerPlugin } from '@capacitor/core';

type Success<Result> = (result: Result) => void;
type Failure = (error: unknown) => void;
type Action = (call: { args: readonly unknown[] }) => Promise<{ value: never }>;

/** Measures with the web view's camera where the app has no native part for it. */
const cameraPulse = () => import('./camera-pulse.ts').then((file) => file.cameraPulse);

const services = {
  HeartBeat: registerPlugin<Record<string, Action>>('HeartBeat', {
    android: cameraPulse,
    ios: cameraPulse,
    web: cameraPulse,
  }),
  HeartBeatBLE: registerPlugin<Record<string, Action>>('HeartBeatBLE'),
};

function send<Result>(
  success: Success<Result>,
  failure: Failure,
  service: keyof typeof services,
  action: string,
  args: readonly unknown[] = [],
): void {
  services[service][action]!({ args }).then(({ value }) => success(value), failure);
}

interface Options {
  readonly seconds?: number;
  readonly fps?: number;
  /** Of the wristband. */
  readonly address?: string;
}

const onBand =
  <Result>(action: string) =>
  (_options: Options, success: Success<Result>, failure: Failure): void =>
    send(success, failure, 'HeartBeatBLE', action);
const onBandAt =
  (action: string) =>
  ({ address }: Options, success: Success<unknown>, failure: Failure): void =>
    send(success, failure, 'HeartBeatBLE', action, [address || 'NA']);

/** The app's own heart-rate plug-in: measures with the camera and speaks to the wristband. */
export const heartbeat = {
  /** Succeeds once, with the beats per minute. */
  take({ seconds, fps }: Options, success: Success<number>, failure: Failure): void {
    send(success, failure, 'HeartBeat', 'take', [seconds || 10, fps || 30]);
  },
  getBLEHR: onBand<number>('getBLEHR'),
  getBLEBP: onBand<string>('getBLEBP'),
  connBLE: onBandAt('connBLE'),
  disconnBLE: onBandAt('disconnBLE'),
  /** Succeeds with nothing when there is no connected wristband. */
  getconnBLE: onBand<{ name: string; id: string } | undefined>('getconnBLE'),
  /** Succeeds with a `BandSyncReading` as JSON text. */
  startBLESYNC: onBand<string>('startBLESYNC'),
  /** Succeeds with the version, the battery's percentage and whether it is charging: "1.4.0 85% 1". */
  getBLEFWBATT: onBand<string>('getBLEFWBATT'),
};

interface ModuleRegistry {
  module(name: string, needs: readonly string[]): { factory(name: string, make: () => object): void };
}

/** Pages of the older screen framework that carry this script get the measurement as a promise. */
const { angular: registry } = globalThis as { angular?: ModuleRegistry };
if (registry) {
  registry.module('heartbeat', []).factory('heartbeat', () => ({
    take: (options: Options) => new Promise<number>((resolve, reject) => heartbeat.take(options, resolve, reject)),
  }));
  console.log('The heart-rate plug-in is loaded');
}
