/*
 * Holds the name, picture, initials and user types of the signed-in person for the headers. It
 * shows the stored user first and then the profile from the server, and repeats this when a
 * registration approval arrives or the profile changes. When role, types or open requests turn out
 * different, the new user is written to storage and to the #user signal, from which typeStates is
 * derived. A request that the person has just sent is entered the same way, without asking the
 * server.
 */
import { computed, inject, Injectable, signal } from '@angular/core';
import { takeUntilDestroyed } from '@angular/core/rxjs-interop';
import { filter } from 'rxjs';
import { storageKeysEnum } from '../../../domain/constants/storage-keys.ts';
import { registrationKindsEnum } from '../../../domain/constants/vocabulary.ts';
import type { ShownProfile } from '../../../domain/admin/users/user-profile.ts';
import type { LoginUser } from '../../../domain/admin/users/login.ts';
import { userTypeStates } from '../../../domain/admin/users/user-type-states.ts';
import { PublishedFiles } from '../../core/configuration/published-files.ts';
import { LocalStorageUtils } from '../../core/local-storage.ts';
import { LoggerService } from '../../core/logger.ts';
import { PageNavigation } from '../../core/navigation/page-navigation.ts';
import { RightsService } from '../../core/rights/rights-service.ts';
import { Screen } from '../../core/screen.ts';
import { SessionService } from '../../core/session/session-service.ts';
import { session } from '../../core/session/session.ts';
import { MediaUrls } from '../../core/sync/media-urls.ts';
import { TextForms } from '../../core/texts/text-forms.ts';
import { MyProfileService } from '../../core/users/my-profile-service.ts';
import { NotificationService } from '../../notifications/index.ts';
import { headerVariants } from './header-variants.ts';

/** A user type that people can ask to be registered as. */
export interface OfferedType {
  readonly ID: number;
  readonly NAME: string;
  readonly user_type_id: number;
  readonly user_type_name: string;
}

/** Who has signed in, as the frame shows it. */
@Injectable()
export class SignedInPerson {
  readonly #profiles = inject(MyProfileService);
  readonly #session = inject(SessionService);
  readonly #files = inject(PublishedFiles);
  readonly #forms = inject(TextForms);
  readonly #urls = inject(MediaUrls);
  readonly #logger = inject(LoggerService);
  readonly #navigation = inject(PageNavigation);
  readonly #screen = inject(Screen);
  /**
   * A signal copy of the session's user, so that typeStates is computed again when it is replaced.
   * Replace it through #keep, or from the session after a profile change.
   */
  readonly #user = signal<LoginUser | undefined>(session.user);

  readonly isGuestUser = inject(RightsService).validateAccess();
  readonly loginUserFullName = signal('');
  readonly userImg = signal('');
  /**
   * Expects the last name first, separated by a comma and a space: 'Doe, Jane' gives D and J,
   * reversed to 'JD'. A name without that separator gives one letter, an empty name none.
   */
  readonly initials = computed(() =>
    this.loginUserFullName()
      .split(', ')
      .map((name) => name.charAt(0))
      .reverse()
      .join(''),
  );
  /** The user types that the person can ask for, and where each request stands. */
  readonly userTypes = signal<readonly OfferedType[]>([]);
  readonly variant = computed(() => headerVariants[this.#screen.phoneFrame() ? 'phone' : 'web']);
  /**
   * Follows both the user and the frame, since the words for each state differ between web and
   * phone. Undefined without a user.
   */
  readonly typeStates = computed(() => {
    const user = this.#user();
    return user && userTypeStates(user, this.variant());
  });

  constructor() {
    // Approvals are decided by others, so their notification is the sign to read the profile
    // again. Injecting and takeUntilDestroyed without an argument both need the constructor's
    // injection context.
    inject(NotificationService)
      .changes()
      .pipe(
        filter((arrived) => arrived?.object.object_type.page_name === 'USERTYPE_REGISTRATION_APPROVALS'),
        takeUntilDestroyed(),
      )
      .subscribe(() => void this.updateUserinfo());
    void this.updateUserinfo();
    void this.#offerTypes();
    this.#profiles.changed.pipe(takeUntilDestroyed()).subscribe(() => {
      // Comes first, because updateUserinfo starts by showing what #user holds.
      this.#user.set(session.user);
      void this.updateUserinfo();
    });
  }

  /**
   * Accepts the stored user, a profile or nothing at all. The picture needs both path and name;
   * otherwise the address is emptied and the initials appear.
   */
  #show(person?: Partial<Pick<LoginUser, 'f_name' | 'l_name' | 'user_image_path' | 'user_image_name'>>): void {
    const { user_image_path: path, user_image_name: name } = person ?? {};
    this.loginUserFullName.set(this.#forms.changeUserNameFormat(person));
    this.userImg.set(path && name ? this.#urls.imageManipulation(path, name) : '');
  }

  async updateUserinfo(): Promise<void> {
    // The stored data shows without waiting for the server, and stays if the request below fails.
    this.#show(this.#user());
    // Guests, and sessions without a profile id, have no profile to fetch.
    if (this.isGuestUser || !session.me) return;
    try {
      const profile = await this.#profiles.getBrief(session.me);
      this.#show(profile);
      this.#session.followTimeZone(profile);
      // Awaited inside the try block, so that a failure in following the types is logged as well.
      await this.#followTypes(profile);
    } catch (error) {
      this.#logger.setLoggerError('SignedInPerson', 'updateUserinfo', error);
    }
  }

  /** Others decide about the person's role and requests. Rights follow from both, so they are read afresh, too. */
  async #followTypes({ _id, user_role, user_types = [] }: ShownProfile): Promise<void> {
    const user = this.#user();
    if (!user) return;
    // The ids may be text or numbers, so they are converted before comparing. The default sort
    // orders them as text, 12 before 3, which does no harm because both lists are sorted alike.
    const idsOf = (types: readonly { user_type_id?: unknown }[]) =>
      types.map((type) => Number(type.user_type_id)).sort();
    const [held, had] = [idsOf(user_types), idsOf(user.user_types ?? [])];
    const asked = this.typeStates()?.inProgressUserTypeIds ?? [];
    // The server is asked only if the stored user has requests in progress; otherwise the list is
    // empty and the counts below match at 0.
    const open = asked.length ? await this.#profiles.openTypeRequests(_id) : [];
    const isSameRole = user_role.lookup_name === user.user_role.lookup_name;
    // Nothing has changed, so neither storage nor listeners are touched. This keeps a plain
    // refresh from announcing a change each time.
    if (isSameRole && held.join() === had.join() && open.length === asked.length) return;
    // Held types come last because a later entry in a Map replaces an earlier one: with 5 open and
    // 3 and 5 held, 5 ends up as true, not false.
    const states = new Map([...open.map((id) => [id, false] as const), ...held.map((id) => [id, true] as const)]);
    const history = Object.fromEntries([...states].map(([id, is_active]) => [id, { is_active }]));
    // Builds the user from the stored one with the server's role and types. The history is
    // replaced as a whole and keeps only the current role.
    this.#keep({
      ...user,
      user_role,
      user_types: user_types.map((type) => ({ ...type, user_type_id: Number(type.user_type_id) })),
      userRoleAndTypeHistoryTypeIds: [...states.keys()],
      userRoleAndTypeHistoryObj: { [user_role.lookup_name]: history },
    });
    // Announced after #keep, so that whoever reacts finds the new user already stored.
    this.#navigation.changeEvent('usertypes');
  }
  /**
   * The role is stored three times, inside the user, by itself and by its name, so these writes
   * belong together. The signal follows last and updates the view.
   */
  #keep(user: LoginUser): void {
    LocalStorageUtils.storeValue(storageKeysEnum.USER, user);
    LocalStorageUtils.storeValue(storageKeysEnum.USER_ROLE, user.user_role);
    LocalStorageUtils.storeValue(storageKeysEnum.LOGIN_USER_ROLE, user.user_role.lookup_name);
    this.#user.set(user);
  }

  /** The request shows at once. */
  onRegistrationResponse({ user_type_id }: { user_type_id: number }): void {
    const user = this.#user();
    if (!user) return;
    const { ENTERPRISE_END_USER: types, ...others } = user.userRoleAndTypeHistoryObj;
    // The new type counts as asked for but not granted: a request for type 7 adds 7 to the ids and
    // { is_active: false } under 7. Histories of other roles and other types are kept.
    this.#keep({
      ...user,
      userRoleAndTypeHistoryTypeIds: [...user.userRoleAndTypeHistoryTypeIds, user_type_id],
      userRoleAndTypeHistoryObj: { ...others, ENTERPRISE_END_USER: { ...types, [user_type_id]: { is_active: false } } },
    });
  }

  /** Athletes and coaches register by themselves; administrators give all other types. */
  async #offerTypes(): Promise<void> {
    // For any other role userTypes stays empty, so no request is offered.
    if (session.role !== 'ENTERPRISE_END_USER') return;
    const enterprise = session.selectedEnterpriseId;
    const types = await this.#files.getDynamicJson<Partial<Record<string, OfferedType[]>>>(
      enterprise,
      'user_types',
      'list',
    );
    const offered: readonly string[] = [registrationKindsEnum.ATHLETES, registrationKindsEnum.COACHES];
    // A file without a list for this role gives an empty offer instead of an error.
    this.userTypes.set((types['ENTERPRISE_END_USER'] ?? []).filter((type) => offered.includes(type.user_type_name)));
  }
}
