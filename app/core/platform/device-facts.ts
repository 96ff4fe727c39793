import { inject, Injectable } from '@angular/core';
import { storageKeysEnum } from '../../../domain/constants/storage-keys.ts';
import { LocalStorageUtils } from '../local-storage.ts';
import { AuthService } from '../rest/auth-service.ts';
import { Platform } from './platform.ts';

export interface DeviceInfo {
  readonly device: string;
  readonly os: string;
  readonly browser: string;
  readonly browser_version: string;
  readonly userAgent: string;
}

type Pattern = readonly [name: string, pattern: RegExp];

/** User agents also name the engines that they derive from, so the order matters. */
const BROWSERS: readonly Pattern[] = [
  ['Edge', /Edg\w*\/([\d.]+)/],
  ['Opera', /OPR\/([\d.]+)/],
  ['Samsung Internet', /SamsungBrowser\/([\d.]+)/],
  ['Firefox', /(?:Firefox|FxiOS)\/([\d.]+)/],
  ['Chrome', /(?:Chrome|CriOS)\/([\d.]+)/],
  ['Safari', /Version\/([\d.]+).*Safari/],
];
const SYSTEMS: readonly Pattern[] = [
  ['iOS', /iPhone|iPad|iPod/],
  ['Android', /Android/],
  ['Windows', /Windows/],
  ['macOS', /Mac OS X/],
  ['ChromeOS', /CrOS/],
  ['Linux', /Linux/],
];
const DEVICES: readonly Pattern[] = [
  ['iPhone', /iPhone/],
  ['iPad', /iPad/],
  ['Phone', /iPod|Android.*Mobile/],
  ['Tablet', /Android|Tablet/],
];

const named = (patterns: readonly Pattern[], agent: string) => patterns.find(([, pattern]) => pattern.test(agent));

export function readUserAgent(userAgent: string): DeviceInfo {
  const [browser = 'Unknown', version] = named(BROWSERS, userAgent) ?? [];
  return {
    device: named(DEVICES, userAgent)?.[0] ?? 'Desktop',
    os: named(SYSTEMS, userAgent)?.[0] ?? 'Unknown',
    browser,
    browser_version: version?.exec(userAgent)?.[1] ?? '',
    userAgent,
  };
}

/** What the app can tell about the device that it runs on. */
@Injectable({ providedIn: 'root' })
export class DeviceFacts {
  readonly #platform = inject(Platform);
  readonly #rest = inject(AuthService);
  readonly deviceInfo = readUserAgent(navigator.userAgent);

  /** As the login history names it. */
  epicFunction(): 'Mobile' | 'Desktop' {
    return this.#platform.isHandheld() ? 'Mobile' : 'Desktop';
  }

  /** Whether this is the installed app, and not a browser. */
  isOnPlatform(): boolean {
    return !this.#platform.isBrowserApp();
  }

  async getDeviceId(): Promise<void> {
    const { Device } = await import('@capacitor/device');
    LocalStorageUtils.storeValue(storageKeysEnum.DEVICE_ID, (await Device.getId()).identifier);
  }

  /** Stores the device's IP address as the server sees it, or removes it when the request fails. */
  async getIpAddress(): Promise<void> {
    try {
      const { ip_address } = await this.#rest.read<{ ip_address: string }>('api/v1/ipaddress', { signedIn: false });
      LocalStorageUtils.storeValue(storageKeysEnum.IPADDRESS, ip_address);
    } catch {
      LocalStorageUtils.removeValue(storageKeysEnum.IPADDRESS);
    }
  }
}
