import { Injectable } from '@angular/core';
import { Capacitor, registerPlugin } from '@capacitor/core';

const PLUGIN = 'AndroidPermissions';
const PHOTO_PLUGIN = 'PhotoLibrary';
const FOR_CALLS = ['CAMERA', 'RECORD_AUDIO', 'MODIFY_AUDIO_SETTINGS'];

interface PermissionsPlugin {
  requestPermissions(options: { permissions: string[] }): Promise<unknown>;
}

interface PhotoLibraryPlugin {
  requestAuthorization(options: { read: boolean; write: boolean }): Promise<unknown>;
}

/** The permissions for camera, microphone and photos. */
@Injectable({ providedIn: 'root' })
export class MediaPermissions {
  /** Asks the device for the installed app's permissions; a browser asks by itself. */
  async request(names: readonly string[] = FOR_CALLS): Promise<void> {
    const permissions = names.map((name) => `android.permission.${name}`);
    if (Capacitor.isPluginAvailable(PLUGIN))
      await registerPlugin<PermissionsPlugin>(PLUGIN).requestPermissions({ permissions });
  }

  async requestPhotoLibrary(): Promise<void> {
    if (Capacitor.isPluginAvailable(PHOTO_PLUGIN))
      await registerPlugin<PhotoLibraryPlugin>(PHOTO_PLUGIN).requestAuthorization({ read: true, write: true });
  }

  /** Asks the web view for camera and microphone together, and releases them again. */
  async canCapture(): Promise<boolean> {
    try {
      for (const track of (await navigator.mediaDevices.getUserMedia({ audio: true, video: true })).getTracks())
        track.stop();
      return true;
    } catch {
      return false;
    }
  }
}
