import { Injectable } from '@angular/core';
import { Capacitor } from '@capacitor/core';

export type PlatformName = 'ios' | 'android' | 'ipad' | 'iphone' | 'tablet' | 'phone' | 'desktop';

const agent = () => navigator.userAgent;

/**
 * The platform that the app runs on. All device features go through this folder and have browser fallbacks. To emulate
 * a device in a browser, set `CapacitorCustomPlatform = { name: 'android', plugins: {} }` before the app starts.
 */
@Injectable({ providedIn: 'root' })
export class Platform {
  /** Resolves when device features can be used. */
  ready(): Promise<void> {
    return Promise.resolve();
  }

  /** In a desktop or mobile browser, rather than as the installed app. */
  isBrowserApp(): boolean {
    return !Capacitor.isNativePlatform();
  }

  is(name: PlatformName): boolean {
    switch (name) {
      case 'android':
        return Capacitor.getPlatform() === 'android' || /android/i.test(agent());
      case 'ios':
        return Capacitor.getPlatform() === 'ios' || /iphone|ipad|ipod/i.test(agent());
      case 'ipad':
        return /ipad/i.test(agent());
      case 'iphone':
        return /iphone/i.test(agent());
      case 'tablet':
        return /ipad|tablet|android(?!.*mobile)/i.test(agent());
      case 'phone':
        return /iphone|ipod|android.*mobile/i.test(agent());
      case 'desktop':
        return !this.is('android') && !this.is('ios');
    }
  }

  /** A phone or tablet. */
  isHandheld(): boolean {
    return !this.is('desktop');
  }

  /** The address under which the web view shows a file of the device. */
  fileUrl(path: string): string | undefined {
    // A web view without a local server leaves the origin undefined.
    return Capacitor.convertFileSrc?.(path)?.replace(/^undefined(?=\/)/, location.origin);
  }

  async exitApp(): Promise<void> {
    if (this.isBrowserApp()) return;
    const { App } = await import('@capacitor/app');
    await App.exitApp();
  }

  /** Calls back with each deep link that opens the app. */
  async onOpenUrl(handler: (url: string) => void): Promise<void> {
    if (this.isBrowserApp()) return;
    const { App } = await import('@capacitor/app');
    await App.addListener('appUrlOpen', ({ url }) => handler(url));
  }

  /** The hardware back button; `canGoBack` tells whether there is a page to return to. */
  async onBackButton(handler: (canGoBack: boolean) => void): Promise<void> {
    if (this.isBrowserApp()) return;
    const { App } = await import('@capacitor/app');
    await App.addListener('backButton', ({ canGoBack }) => handler(canGoBack));
  }

  async position(): Promise<{ longitude: number; latitude: number; accuracy?: number } | undefined> {
    try {
      const { Geolocation } = await import('@capacitor/geolocation');
      // Unless asked for more, phones tell the installed app only the neighbourhood. iPhones need ten seconds for more.
      const exact = this.isBrowserApp() ? {} : { enableHighAccuracy: true, timeout: 20_000 };
      const { coords } = await Geolocation.getCurrentPosition(exact);
      return { longitude: coords.longitude, latitude: coords.latitude, accuracy: coords.accuracy };
    } catch {
      return undefined;
    }
  }
}
