/** The phone's identifier; fails where the plugin does. */
export async function deviceIdentifier(): Promise<string> {
  const { Device } = await import('@capacitor/device');
  const { uuid, identifier }: { uuid?: string; identifier: string } = await Device.getId();
  return uuid || identifier;
}

/** The installed app's version; nothing when the phone doesn't tell. */
export async function appVersion(): Promise<string | undefined> {
  try {
    const { App } = await import('@capacitor/app');
    return (await App.getInfo()).version;
  } catch {
    return undefined; // the header it is for is optional
  }
}
