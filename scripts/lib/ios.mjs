// What the iOS project needs beyond Capacitor's template.
import { writeFileSync } from 'node:fs';
import { join } from 'node:path';
import { edit, xml } from './project-file.mjs';
import { root } from './workspace.mjs';

const FIREBASE = 'GoogleService-Info.plist';
const PROJECT = 'ios/App/App.xcodeproj/project.pbxproj';
/** An older web view can't read our script (its Safari is the oldest one that the builder serves). */
const OLDEST_SYSTEM = '16.4';

/** What the system tells guests when it asks them. */
const permissionTexts = (name) => ({
  NSLocationWhenInUseUsageDescription: `${name} uses your location to find the restaurants near you.`,
  NSLocationAlwaysAndWhenInUseUsageDescription: `${name} uses your location to start your dine-in order when you are near the restaurant.`,
});

/** Without these the push plugin never learns the phone's token. */
const PUSH_CALLBACKS = `

    func application(_ application: UIApplication, didRegisterForRemoteNotificationsWithDeviceToken deviceToken: Data) {
        NotificationCenter.default.post(name: .capacitorDidRegisterForRemoteNotifications, object: deviceToken)
    }

    func application(_ application: UIApplication, didFailToRegisterForRemoteNotificationsWithError error: Error) {
        NotificationCenter.default.post(name: .capacitorDidFailToRegisterForRemoteNotifications, object: error)
    }`;

function plist(value) {
  if (typeof value === 'string') return `<string>${xml(value)}</string>`;
  return Array.isArray(value) ? `<array>${value.map(plist).join('')}</array>` : `<dict>${entries(value)}</dict>`;
}

const entries = (record) =>
  Object.entries(record)
    .map(([key, value]) => `\t<key>${key}</key>\n\t${plist(value)}\n`)
    .join('');

/** Xcode packs only the files that its project lists. */
function listFirebaseFile() {
  const [file, packed] = ['F1BA5E000000000000000001', 'F1BA5E000000000000000002'];
  const reference = `{isa = PBXFileReference; lastKnownFileType = text.plist.xml; path = "${FIREBASE}"; sourceTree = "<group>"; }`;
  edit(
    PROJECT,
    [/Begin PBXBuildFile section.*/, `$&\n\t\t${packed} = {isa = PBXBuildFile; fileRef = ${file}; };`],
    [/Begin PBXFileReference section.*/, `$&\n\t\t${file} = ${reference};`],
    [/\/\* Info\.plist \*\/,/, `$&\n\t\t\t\t${file},`],
    [/\/\* config\.xml in Resources \*\/,/, `$&\n\t\t\t\t${packed},`],
  );
}

function prepare({ name, version, build, appleTeam, scheme, hosts, hasFirebase }) {
  const info = {
    ...permissionTexts(name),
    UIBackgroundModes: ['location', 'fetch', 'remote-notification'],
    LSApplicationQueriesSchemes: ['maps', 'comgooglemaps', 'waze'], // the navigation apps of location-service.ts
    CFBundleURLTypes: [{ CFBundleURLSchemes: [scheme] }],
  };
  edit('ios/App/App/Info.plist', [/<\/dict>\s*<\/plist>/, `${entries(info)}$&`]);
  const entitlements = {
    'aps-environment': 'development', // an archive for the store gets "production" by itself
    'com.apple.developer.applesignin': ['Default'],
    'com.apple.developer.associated-domains': hosts.map((host) => `applinks:${host}`),
  };
  writeFileSync(
    join(root, 'ios/App/App/App.entitlements'),
    `<?xml version="1.0" encoding="UTF-8"?>\n<plist version="1.0">\n${plist(entitlements)}\n</plist>\n`,
  );
  const signing = `\n\t\t\t\tCODE_SIGN_ENTITLEMENTS = App/App.entitlements;\n\t\t\t\tDEVELOPMENT_TEAM = ${appleTeam};`;
  edit(
    PROJECT,
    [/INFOPLIST_FILE = App\/Info.plist;/g, `$&${signing}`],
    [/MARKETING_VERSION = .*;/g, `MARKETING_VERSION = ${version};`],
    [/CURRENT_PROJECT_VERSION = .*;/g, `CURRENT_PROJECT_VERSION = ${build};`],
    [/IPHONEOS_DEPLOYMENT_TARGET = .*;/g, `IPHONEOS_DEPLOYMENT_TARGET = ${OLDEST_SYSTEM};`],
  );
  if (hasFirebase) listFirebaseFile();
  edit('ios/App/App/AppDelegate.swift', [/var window: UIWindow\?/, `$&${PUSH_CALLBACKS}`]);
  edit(
    'ios/App/Podfile',
    [/platform :ios, .*/, `platform :ios, '${OLDEST_SYSTEM}'`],
    // The plugin's plain pod leaves Firebase's library out.
    [
      /# Add your Pods here/,
      "pod 'CapacitorFirebaseAnalytics/Analytics', :path => '../../node_modules/@capacitor-firebase/analytics'",
    ],
  );
}

// CocoaPods, since Radar's plugin has no Swift package.
export const ios = { addOptions: ['--packagemanager', 'CocoaPods'], firebaseFile: `App/App/${FIREBASE}`, prepare };
