/*
 * Turns the callbacks of the native plug-in into the promises that the app's device interface
 * works with. It keeps no state of its own: connecting and disconnecting pass an address, while
 * readings go to the plug-in without one.
 */
import { Capacitor } from '@capacitor/core';
import type { BleDevice } from '../platform/bluetooth.ts';
import type { DeviceInterface, WearableDevice } from './device-interface.ts';
import { heartbeat } from './heartbeat.ts';

/** The app's own wristband, which only the native plug-in can speak to. */
export const wristband: DeviceInterface = {
  type: 'wristband',

  // The plug-in decides on connecting whether it knows the device.
  drives: ({ name }: BleDevice) => !!name && Capacitor.isPluginAvailable('HeartBeatBLE'),
  // Without the plug-in this resolves to undefined rather than rejecting.
  getConnectedDevice: async () =>
    Capacitor.isPluginAvailable('HeartBeatBLE')
      ? new Promise((resolve, reject) => heartbeat.getconnBLE({}, resolve, reject))
      : undefined,

  // The plug-in's answer is dropped, as only success matters; an empty id would go over as 'NA'.
  connect: ({ id: address }: WearableDevice) =>
    new Promise((resolve, reject) => heartbeat.connBLE({ address }, () => resolve(), reject)),
  disconnectDevice: ({ id: address }: WearableDevice) =>
    new Promise((resolve, reject) => heartbeat.disconnBLE({ address }, () => resolve(), reject)),

  deviceSupportsHR: () => true,
  deviceSupportsBP: () => true,
  getHR: () => new Promise((resolve, reject) => heartbeat.getBLEHR({}, resolve, reject)),
  getBP: () => new Promise((resolve, reject) => heartbeat.getBLEBP({}, resolve, reject)),
  getFirmwareAndBattery: () => new Promise((resolve, reject) => heartbeat.getBLEFWBATT({}, resolve, reject)),
  // Gives no promise: `received` gets the JSON text, and stays uncalled when the sync fails.
  startSync: (received) => heartbeat.startBLESYNC({}, received, () => undefined),
};
