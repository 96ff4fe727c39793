import { Injectable } from '@angular/core';
import { Capacitor, registerPlugin } from '@capacitor/core';

const PLUGIN = 'AndroidPermissions';
const PERMISSIONS = ['CAMERA', 'RECORD_AUDIO', 'MODIFY_AUDIO_SETTINGS'].map((name) => `android.permission.${name}`);

interface PermissionsPlugin {
  requestPermissions(options: { permissions: string[] }): Promise<unknown>;
}

/** The permissions that calls need. */
@Injectable({ providedIn: 'root' })
export class MediaPermissions {
  /** Asks the device for the installed app's permissions; a browser asks by itself. */
  async request(): Promise<void> {
    if (Capacitor.isPluginAvailable(PLUGIN))
      await registerPlugin<PermissionsPlugin>(PLUGIN).requestPermissions({ permissions: PERMISSIONS });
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
