/*
 * Passes app-wide signals along through RxJS subjects and remembers the display name of a submenu.
 * Values go into static subjects, which the public fields expose as observables without `next`. A
 * plain Subject replays nothing, so a value reaches only those subscribed when it is emitted. The
 * name is held per instance and backed by local storage.
 */
import { Injectable } from '@angular/core';
import { Subject } from 'rxjs';
import { LocalStorageUtils, stored } from './local-storage.ts';

const SUB_MENU_KEY = 'sharedSubMenuDisplayName';

/** The app-wide notifier. Its streams are static, so all instances share them. */
@Injectable({ providedIn: 'root' })
export class SharedService {
  static readonly #change = new Subject<unknown>();
  static readonly #notification = new Subject<unknown>();
  static readonly #loader = new Subject<boolean>();
  static readonly #enterprise = new Subject<unknown>();

  readonly changeEmitted = SharedService.#change.asObservable();
  readonly changeEmittedNotification = SharedService.#notification.asObservable();
  readonly changeEmittedLoader = SharedService.#loader.asObservable();
  readonly switchEnterpriseEmitter = SharedService.#enterprise.asObservable();
  subMenuDisplayName = '';

  emitChange(value: unknown): void {
    SharedService.#change.next(value);
  }
  emitChangeNotifications(value: unknown): void {
    SharedService.#notification.next(value);
  }
  emitChangeLoadersV2(value: boolean): void {
    SharedService.#loader.next(value);
  }
  emitSwitchEnterprise(enterprise: unknown): void {
    SharedService.#enterprise.next(enterprise);
  }
  /** Legacy loader switch that pages still call; requests drive the loader now. */
  emitChangeLoaders(_value: boolean): void {}

  setSubMenuDisplayName(name: string): void {
    this.subMenuDisplayName = name;
    LocalStorageUtils.storeValue(SUB_MENU_KEY, name);
  }
  getSubMenuDisplayName(): string {
    // Storage is read only while the field is empty, as after a reload; a name found there stays
    // in the field for later calls.
    this.subMenuDisplayName ||= stored(SUB_MENU_KEY) ?? '';
    return this.subMenuDisplayName;
  }
}
