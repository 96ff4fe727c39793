import { computed, inject, Injectable, signal } from '@angular/core';
import { storageKeysEnum } from '../../../domain/constants/storage-keys.ts';
import type { RightsField } from '../../../domain/constants/rights.ts';
import type { Actor } from '../../../domain/records/actor.ts';
import type { EnterpriseRef } from '../../../domain/records/references.ts';
import type { Post } from '../../../domain/social/posts/post.ts';
import { ConfigurationService, type GeneralSettings } from '../../core/configuration/configuration-service.ts';
import { LocalStorageUtils } from '../../core/local-storage.ts';
import { LoggerService } from '../../core/logger.ts';
import { RecordLookups } from '../../core/records/record-lookups.ts';
import { RightsService } from '../../core/rights/rights-service.ts';
import { session } from '../../core/session/session.ts';

const optionsIn = (settings: GeneralSettings | undefined) =>
  settings?.rows[0].configoption_json.generalConfigOptions ?? {};

/** Who reads the posts, where, and what the enterprise allows. */
@Injectable({ providedIn: 'root' })
export class PostReader implements Actor {
  readonly #rights = inject(RightsService);
  readonly #configuration = inject(ConfigurationService);
  readonly #logger = inject(LoggerService);
  readonly #lookups = inject(RecordLookups);
  /** At first those of the last visit, so that no button comes and goes while they are read again. */
  readonly #options = signal(optionsIn(session.generalSettings));
  readonly sharePostEnabled = computed(() => this.#options()['share_post'] === true);
  readonly voiceCalling = computed(() => this.#options()['voice_calling'] === true);
  /** Kept here, since a long feed destroys the cards that are far away and must get them back at the same height. */
  readonly expandedTexts = signal<ReadonlySet<string>>(new Set());

  get me(): number {
    return session.me;
  }
  get role(): string {
    return session.role;
  }
  get enterpriseId(): number {
    return session.selectedEnterpriseId;
  }
  get enterprise(): EnterpriseRef {
    return this.#lookups.getSelcetedEnterpriseObj();
  }
  get now(): Date {
    return new Date();
  }
  get allowChildEnterprise(): boolean {
    const selected = session.selectedEnterprise;
    return selected?.allow_child_enterprises === true;
  }
  get rowsPerPage(): number {
    return session.rowsPerPage ?? 10;
  }
  get isGuest(): boolean {
    return this.#rights.validateAccess();
  }

  can(right: RightsField): boolean {
    return this.#rights.can('POST', right);
  }

  /** The names of a post's groups, each with its enterprise when they aren't all the reader's. */
  audienceOf({ groups }: Pick<Post, 'groups'>): string {
    const isMixed = groups.some(({ enterprise }) => enterprise.enterprise_id !== this.enterpriseId);
    return groups
      .map(({ group_name, enterprise }) => (isMixed ? `${enterprise.short_name} - ${group_name}` : group_name))
      .join(', ');
  }

  async getGeneralSettingsJson(): Promise<void> {
    try {
      const options = optionsIn(await this.#configuration.getgeneralsettings(this.enterpriseId));
      this.#options.set(options);
      if (this.voiceCalling()) LocalStorageUtils.storeValue(storageKeysEnum.JITSI_DOMAIN, options['jitsi_domain_url']);
    } catch (error) {
      this.#logger.setLoggerError('PostReader', 'getgeneralsettings', error);
    }
  }
}
