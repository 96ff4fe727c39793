interface NativePlatform {
  /** As the native tooling calls it. */
  readonly name: string;
  /** What the generated project still needs, by file: the version, and the permissions that the app asks for. */
  changes(version: string): Readonly<Record<string, (text: string) => string>>;
}

const ANDROID_PERMISSIONS = [
  'ACCESS_COARSE_LOCATION',
  'ACCESS_FINE_LOCATION',
  'CAMERA',
  'MODIFY_AUDIO_SETTINGS',
  'RECORD_AUDIO',
].map((name) => `    <uses-permission android:name="android.permission.${name}" />\n`);

const IOS_USAGES = Object.entries({
  NSBluetoothAlwaysUsageDescription: 'To recognise the beacons of the place that you visit.',
  NSCameraUsageDescription: 'For pictures, video calls and QR codes.',
  NSLocationWhenInUseUsageDescription: 'To show where you are on the map.',
  NSMicrophoneUsageDescription: 'For calls and voice messages.',
}).map(([key, reason]) => `\t<key>${key}</key>\n\t<string>${reason}</string>\n`);

/** Stores want a number that grows with each upload. */
const buildNumber = (version: string) => version.split('.').at(-1)!;

/** By the codes of PLATFORM_TYPES. */
export const NATIVE_PLATFORMS: ReadonlyMap<string, NativePlatform> = new Map<string, NativePlatform>([
  [
    'ANDROID',
    {
      name: 'android',
      changes: (version) => ({
        'android/app/build.gradle': (text) =>
          text
            .replace(/versionCode \d+/, `versionCode ${buildNumber(version)}`)
            .replace(/versionName "[^"]*"/, `versionName "${version}"`),
        'android/app/src/main/AndroidManifest.xml': (text) =>
          text.replace('</manifest>', `${ANDROID_PERMISSIONS.join('')}</manifest>`),
      }),
    },
  ],
  [
    'IOS',
    {
      name: 'ios',
      changes: (version) => ({
        'ios/App/App.xcodeproj/project.pbxproj': (text) =>
          text
            .replaceAll(/CURRENT_PROJECT_VERSION = [^;]*/g, `CURRENT_PROJECT_VERSION = ${buildNumber(version)}`)
            .replaceAll(/MARKETING_VERSION = [^;]*/g, `MARKETING_VERSION = ${version}`),
        'ios/App/App/Info.plist': (text) => text.replace('<dict>\n', `<dict>\n${IOS_USAGES.join('')}`),
      }),
    },
  ],
]);
