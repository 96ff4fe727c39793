import { type DeviceInterface, type WearableDevice } from './device-interface.ts';

const refuse = () => Promise.reject(new Error('A demonstration device measures nothing'));

/** Shows how a device is connected. It has no readings, since nobody wears it. */
export const demoDevice: DeviceInterface = {
  type: 'demo',
  drives: () => false,
  connect: async () => undefined,
  disconnectDevice: async () => undefined,
  deviceSupportsHR: () => false,
  deviceSupportsBP: () => false,
  getHR: refuse,
  getBP: refuse,
};

export const demoRecord = (name: string): WearableDevice => ({ type: demoDevice.type, name, id: 'DEMO', state: '' });
