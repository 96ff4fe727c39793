interface NativePlatform {
  /** As the native tooling calls it. */
  readonly name: string;
  /** Files that the generated project lacks. */
  readonly added?: Readonly<Record<string, string>>;
  /** What the generated project still needs, by file: the version, and the permissions that the app asks for. */
  changes(version: string): Readonly<Record<string, (text: string) => string>>;
}

const ANDROID_PERMISSIONS = [
  'ACCESS_COARSE_LOCATION',
  'ACCESS_FINE_LOCATION',
  // Without it the web view doesn't notice that the connection is lost or back.
  'ACCESS_NETWORK_STATE',
  'CAMERA',
  'MODIFY_AUDIO_SETTINGS',
  'RECORD_AUDIO',
].map((name) => `    <uses-permission android:name="android.permission.${name}" />\n`);

/** Unasked, Android hides its camera apps, and taking a picture offers old files instead. */
const ANDROID_QUERIES = `    <queries>
        <intent><action android:name="android.media.action.IMAGE_CAPTURE" /></intent>
        <intent><action android:name="android.media.action.VIDEO_CAPTURE" /></intent>
    </queries>
`;

const HEALTH_PLUGIN = 'node_modules/@capgo/capacitor-health/android';
/** As many as the app asks for: the store wants a reason for each. */
const HEALTH_PERMISSIONS = [
  'READ_ACTIVE_CALORIES_BURNED',
  'READ_BLOOD_PRESSURE',
  'READ_DISTANCE',
  'READ_HEART_RATE',
  'READ_NUTRITION',
  'READ_SLEEP',
  'READ_STEPS',
  'WRITE_HEIGHT',
  'WRITE_WEIGHT',
];

const IOS_USAGES = Object.entries({
  NSBluetoothAlwaysUsageDescription:
    'To recognise the beacons of the place that you visit, and to read your health devices.',
  NSCameraUsageDescription: 'For pictures, video calls, QR codes and your pulse.',
  NSHealthShareUsageDescription: 'To show your steps, sleep, heart rate and blood pressure.',
  NSHealthUpdateUsageDescription: 'To keep your height and weight.',
  // The app never asks for this, but the store demands it for what the position plug-in could do.
  NSLocationAlwaysAndWhenInUseUsageDescription: 'To show where you are on the map.',
  NSLocationWhenInUseUsageDescription: 'To show where you are on the map.',
  NSMicrophoneUsageDescription: 'For calls and voice messages.',
  NSPhotoLibraryAddUsageDescription: 'To keep pictures that you save.',
}).map(([key, reason]) => `\t<key>${key}</key>\n\t<string>${reason}</string>\n`);

const propertyList = (entries: string) => `<?xml version="1.0" encoding="UTF-8"?>
<!DOCTYPE plist PUBLIC "-//Apple//DTD PLIST 1.0//EN" "http://www.apple.com/DTDs/PropertyList-1.0.dtd">
<plist version="1.0">
<dict>
${entries}
</dict>
</plist>
`;
const ENTITLEMENTS = propertyList(`\t<key>com.apple.developer.healthkit</key>
\t<true/>`);
/** Why the app reads when its files were changed: they are its own. The store refuses apps that don't say so. */
const PRIVACY_MANIFEST = propertyList(`\t<key>NSPrivacyAccessedAPITypes</key>
\t<array>
\t\t<dict>
\t\t\t<key>NSPrivacyAccessedAPIType</key>
\t\t\t<string>NSPrivacyAccessedAPICategoryFileTimestamp</string>
\t\t\t<key>NSPrivacyAccessedAPITypeReasons</key>
\t\t\t<array>
\t\t\t\t<string>C617.1</string>
\t\t\t</array>
\t\t</dict>
\t</array>`);

/** Lists the privacy manifest wherever the project lists its other settings file. */
const withPrivacyManifest = (project: string) =>
  project.replace(
    /^.*\bconfig\.xml\b.*\n/gm,
    (line) => line + line.replaceAll('config.xml', 'PrivacyInfo.xcprivacy').replaceAll('2FAD976', '2FAD977'),
  );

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
        // The health plug-in needs it.
        'android/variables.gradle': (text) => text.replace(/minSdkVersion = \d+/, 'minSdkVersion = 26'),
        'android/app/src/main/AndroidManifest.xml': (text) =>
          text.replace('</manifest>', `${ANDROID_PERMISSIONS.join('')}${ANDROID_QUERIES}</manifest>`),
        [`${HEALTH_PLUGIN}/src/main/AndroidManifest.xml`]: (text) =>
          text.replace(/^ *<uses-permission android:name="android\.permission\.health\.(\w+)" \/>\n/gm, (line, name) =>
            HEALTH_PERMISSIONS.includes(name) ? line : '',
          ),
      }),
    },
  ],
  [
    'IOS',
    {
      name: 'ios',
      added: {
        'ios/App/App/App.entitlements': ENTITLEMENTS,
        'ios/App/App/PrivacyInfo.xcprivacy': PRIVACY_MANIFEST,
      },
      changes: (version) => ({
        'ios/App/App.xcodeproj/project.pbxproj': (text) =>
          withPrivacyManifest(text)
            .replaceAll(/CURRENT_PROJECT_VERSION = [^;]*/g, `CURRENT_PROJECT_VERSION = ${buildNumber(version)}`)
            .replaceAll(/MARKETING_VERSION = [^;]*/g, `MARKETING_VERSION = ${version}`)
            // As in .browserslistrc: on older iPhones the app only says that it can't start.
            .replaceAll(/IPHONEOS_DEPLOYMENT_TARGET = [^;]*/g, 'IPHONEOS_DEPLOYMENT_TARGET = 17.5')
            .replaceAll('INFOPLIST_FILE =', 'CODE_SIGN_ENTITLEMENTS = App/App.entitlements;\n\t\t\t\tINFOPLIST_FILE ='),
        'ios/App/App/Info.plist': (text) => text.replace('<dict>\n', `<dict>\n${IOS_USAGES.join('')}`),
      }),
    },
  ],
]);
