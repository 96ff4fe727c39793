import type { PageKind } from '../../../domain/constants/pages.ts';
import { pageSettingFieldsEnum, type RightsField } from '../../../domain/constants/rights.ts';
import { grants, type RoleRightsByPageJson } from '../../../domain/admin/users/page-rights.ts';
import { isPlatform, mayActIn, membershipIn, type Caller } from './caller.ts';

export interface RightsSource {
  /** The page rights of a role, as the app reads them from the published files. */
  ofRole(enterpriseId: number, role: string, userTypes: readonly number[]): Promise<RoleRightsByPageJson>;
  /** The names of the pages that an enterprise has switched off. */
  offPages(enterpriseId: number): Promise<ReadonlySet<string>>;
}

/** Answers whether a caller may do something on a page, from the same rights that the app shows its buttons by. */
export class Rights {
  readonly #source: RightsSource;
  #known = new Map<string, RoleRightsByPageJson>();
  #off = new Map<number, ReadonlySet<string>>();

  constructor(source: RightsSource) {
    this.#source = source;
  }

  async can(caller: Caller, page: PageKind, field: RightsField, enterpriseId: number): Promise<boolean> {
    return grants(await this.of(caller, enterpriseId), page, pageSettingFieldsEnum[field]);
  }

  /** All that the caller may do in an enterprise: nothing where they can't act. */
  async of(caller: Caller, enterpriseId: number): Promise<RoleRightsByPageJson> {
    if (!caller.role || !mayActIn(caller, enterpriseId)) return {};
    const { role, userTypes } = membershipIn(caller, enterpriseId);
    return this.ofRole(isPlatform(caller) ? 0 : enterpriseId, role, userTypes);
  }

  /** All that somebody in this role, with these types, may do there. */
  async ofRole(enterpriseId: number, role: string, userTypes: readonly number[] = []): Promise<RoleRightsByPageJson> {
    const key = `${enterpriseId}/${role}/${userTypes.join()}`;
    // Only results are cached, not promises: a pending read may be waiting for the caller's own transaction.
    const known = this.#known;
    const rights = known.get(key) ?? (await this.#source.ofRole(enterpriseId, role, userTypes));
    known.set(key, rights);
    return rights;
  }

  /** The pages that are switched off for the caller in an enterprise. */
  offFor(caller: Caller, enterpriseId: number): Promise<ReadonlySet<string>> {
    return this.offIn(isPlatform(caller) ? 0 : enterpriseId);
  }

  /** The pages that an enterprise has switched off. */
  async offIn(enterpriseId: number): Promise<ReadonlySet<string>> {
    const known = this.#off;
    const off = known.get(enterpriseId) ?? (await this.#source.offPages(enterpriseId));
    known.set(enterpriseId, off);
    return off;
  }

  /** Called whenever rights or user types have changed. */
  forget(): void {
    this.#known = new Map();
    this.#off = new Map();
  }
}
