// What the Android project needs beyond Capacitor's template.
import { edit, xml } from './project-file.mjs';

const permissions = [
  'ACCESS_COARSE_LOCATION',
  'ACCESS_FINE_LOCATION',
  // A dine-in guest is followed on their way, also with the phone in their pocket.
  'ACCESS_BACKGROUND_LOCATION',
  'FOREGROUND_SERVICE',
  'FOREGROUND_SERVICE_LOCATION',
  'POST_NOTIFICATIONS',
];

const linkFilter = (attributes, data) => `    <intent-filter${attributes}>
                <action android:name="android.intent.action.VIEW" />
                <category android:name="android.intent.category.DEFAULT" />
                <category android:name="android.intent.category.BROWSABLE" />
                <data ${data} />
            </intent-filter>
        `;

/** Radar's plugin asks for an SDK that is too old for the libraries which it gets through Capacitor. */
const radarsSdk = `subprojects {
    afterEvaluate { module ->
        if (module.name == 'capacitor-radar') {
            module.android.compileSdkVersion rootProject.ext.compileSdkVersion
        }
    }
}

`;

function prepare({ version, build, scheme, hosts }) {
  edit('android/variables.gradle', [/minSdkVersion = \d+/, 'minSdkVersion = 26']); // the in-app browser's least
  edit(
    'android/build.gradle',
    [
      /classpath 'com.google.gms:google-services.*/,
      "$&\n        classpath 'com.google.firebase:firebase-crashlytics-gradle:2.9.9'",
    ],
    [/allprojects \{/, `${radarsSdk}$&`],
  );
  edit(
    'android/app/build.gradle',
    [/versionCode \d+/, `versionCode ${build}`],
    [/versionName ".*"/, `versionName "${version}"`],
    [/apply plugin: 'com.google.gms.google-services'/, "$&\n        apply plugin: 'com.google.firebase.crashlytics'"],
  );
  const links = [
    ...hosts.map((host) => linkFilter(' android:autoVerify="true"', `android:scheme="https" android:host="${host}"`)),
    linkFilter('', `android:scheme="${xml(scheme)}"`),
  ];
  const uses = permissions.map((name) => `    <uses-permission android:name="android.permission.${name}" />\n`);
  edit(
    'android/app/src/main/AndroidManifest.xml',
    [/<\/activity>/, `${links.join('')}$&`],
    [/<\/manifest>/, `${uses.join('')}$&`],
  );
}

export const android = { addOptions: [], firebaseFile: 'app/google-services.json', prepare };
