import { Component, computed, inject, input, linkedSignal, resource, signal } from '@angular/core';
import { MatCheckboxModule } from '@angular/material/checkbox';
import { MatPaginatorIntl, MatPaginatorModule } from '@angular/material/paginator';
import { ActivatedRoute, Router } from '@angular/router';
import { TranslatePipe } from '@ngx-translate/core';
import {
  allPositions,
  type BannerPlace,
  holdsCampaign,
  POSITIONS,
  type SponsorCampaignConfiguration,
  sponsorCampaignConfiguration,
  withCampaign,
} from '../../../domain/commerce/sponsor-campaign-configuration.ts';
import { sponsorCampaign } from '../../../domain/commerce/sponsor-campaign.ts';
import { ConfigurationService, type ModuleManagerListJson } from '../../core/configuration/configuration-service.ts';
import { PublishedFiles } from '../../core/configuration/published-files.ts';
import { PageNavigation } from '../../core/navigation/page-navigation.ts';
import { Collections } from '../../core/rest/collections.ts';
import { RightsService } from '../../core/rights/rights-service.ts';
import type { Mode } from '../../framework/forms/form-context.ts';
import { FormStore } from '../../framework/forms/form-store.ts';
import { FormComponent } from '../../framework/forms/form.component.ts';
import { PageheaderComponent } from '../../framework/header/page-header.component.ts';
import { menuQueryOf } from '../../framework/kinds/page-context.ts';
import { ListNoticeComponent } from '../../framework/table/list-notice.component.ts';
import { PaginatorTexts } from '../../framework/table/paginator-texts.ts';
import { RecordUnreadComponent } from '../../framework/views/record-unread.component.ts';
import { CONFIGURATIONS } from './campaign-configurations.ts';

const CAMPAIGNS = '/sponsorfeatures/sponsorcampaigns';
const ROWS = 10;

interface Row extends Pick<SponsorCampaignConfiguration, 'enterprise' | 'page' | 'positions' | 'is_enabled'> {
  readonly _id?: number;
  readonly page_display_name: string;
  /** The positions as they were read. */
  readonly stored: readonly BannerPlace[];
}

/** One campaign's places: pages against positions. */
@Component({
  selector: 'app-placement-grid',
  imports: [
    FormComponent,
    ListNoticeComponent,
    MatCheckboxModule,
    MatPaginatorModule,
    PageheaderComponent,
    RecordUnreadComponent,
    TranslatePipe,
  ],
  providers: [{ provide: MatPaginatorIntl, useClass: PaginatorTexts }],
  templateUrl: './placement-grid.component.html',
  styleUrls: ['../../framework/views/record-page.scss', './placement-grid.component.scss'],
})
export class PlacementGridComponent {
  readonly id = input<string>();
  readonly campaignId = input<string>();
  readonly campaignName = input<string>();

  readonly #route = inject(ActivatedRoute).snapshot;
  readonly #router = inject(Router);
  readonly #navigation = inject(PageNavigation);
  readonly #files = inject(PublishedFiles);
  readonly #configuration = inject(ConfigurationService);
  readonly #campaigns = inject(Collections).of(sponsorCampaign);
  readonly #client = inject(Collections).of(sponsorCampaignConfiguration);
  readonly #campaign = computed(() => Number.parseInt(this.id() ?? this.campaignId() ?? '', 10));

  protected readonly mode = this.#route.data['mode'] as Mode;
  protected readonly menuQuery = menuQueryOf(this.#route.queryParams);
  protected readonly list = CAMPAIGNS;
  protected readonly size = ROWS;
  protected readonly columns = POSITIONS.map((key) => ({ key, header: `BANNER_POSITIONS.${key}` }));
  protected readonly mayEdit = inject(RightsService).can('SPONSOR_CAMPAIGNS', 'EDIT');
  protected readonly form = new FormStore();
  protected readonly titles = computed(() => [
    { key: 'COMMON_PAGE_TITLES.SPONSOR_CAMPAIGN_CONFIGURATIONS' },
    { value: this.campaignName() ?? '' },
    { key: '', value: '-' },
    { key: `COMMON_BUTTONS.BUTTON_${this.mode.toUpperCase()}` },
  ]);

  protected readonly read = resource({ loader: () => this.#readRows() });
  protected readonly rows = linkedSignal(() => (this.read.hasValue() ? this.read.value() : []));
  protected readonly page = signal(0);
  protected readonly shown = computed(() => this.rows().slice(this.page() * ROWS, (this.page() + 1) * ROWS));

  protected holds(places: readonly BannerPlace[], position: string): boolean {
    return holdsCampaign(
      places.find((place) => place.position === position),
      this.#campaign(),
    );
  }

  protected tick(row: Row, position: string, isOn: boolean): void {
    this.form.error.set('');
    this.#change(row, { positions: withCampaign(row.positions, position, this.#campaign(), isOn) });
  }

  protected leave(): Promise<void> {
    return this.#navigation.returnOr(CAMPAIGNS);
  }

  protected submit(): Promise<boolean> {
    if (this.mode === 'view')
      return this.#router.navigate([CONFIGURATIONS, this.id(), 'edit'], {
        queryParams: { campaignName: this.campaignName() },
      });
    return this.form.submit({
      send: () => this.#save(),
      toast: `COMMON_TOAST_MESSAGES.TOAST_SUCCESS_${this.mode.toUpperCase()}`,
      announce: 'sponsorcampaignconfigurations',
      log: ['PlacementGridComponent', 'submit'],
      exit: () => this.leave(),
    });
  }

  /** Row by row, each awaited: a failure stops the save, and the rows made before it are not made again. */
  async #save(): Promise<void> {
    if (this.rows().some(({ _id }) => _id === undefined)) await this.#findMade();
    const rows = this.rows();
    for (const row of rows) {
      const { _id, enterprise, page, positions } = row;
      // Placing a new campaign switches its pages on, but leaves the others as they are.
      const isPlaced = this.mode === 'create' && POSITIONS.some((position) => this.holds(positions, position));
      const body = {
        enterprise,
        positions: _id === undefined ? positions : positions.filter((place) => !this.#isAsRead(row, place)),
        campaignId: this.#campaign(),
        jsonGenerate: row === rows.at(-1),
        is_enabled: row.is_enabled || isPlaced,
      };
      if (_id !== undefined) await this.#client.update(_id, body);
      else this.#change(row, { _id: (await this.#client.create({ ...body, page }))._id });
    }
  }

  /** Somebody else may have placed the campaign there meanwhile. */
  #isAsRead({ page }: Row, place: BannerPlace): boolean {
    return !!this.read.value()?.some((row) => row.page.page_id === page.page_id && row.positions.includes(place));
  }

  /** Somebody else may have configured pages since they were read. */
  async #findMade(): Promise<void> {
    const configured = await this.#configured(this.rows()[0]!.enterprise.enterprise_id);
    for (const { _id, page } of configured) this.#change({ page }, { _id });
  }

  async #configured(enterpriseId: number): Promise<SponsorCampaignConfiguration[]> {
    return (await this.#client.list([['enterprises.enterprise.enterprise_id', enterpriseId]], true)).rows;
  }

  #change({ page }: Pick<Row, 'page'>, changes: Partial<Row>): void {
    this.rows.update((rows) => rows.map((row) => (row.page.page_id === page.page_id ? { ...row, ...changes } : row)));
  }

  /**
   * The configured pages of the campaign's enterprise and, unless they are only looked at, all others that are open to
   * advertising.
   */
  async #readRows(): Promise<Row[]> {
    const { enterprise } = await this.#campaigns.get(this.#campaign());
    const { enterprise_id } = enterprise;
    const [configured, modules] = await Promise.all([
      this.#configured(enterprise_id),
      this.#files.getDynamicJson<ModuleManagerListJson>(enterprise_id, 'module_manager', 'list'),
    ]);
    const pages = await this.#configuration.getAllPagesFromModuleManagerJSON(modules);
    const further = pages
      .filter(({ page_configurations }) => this.mode !== 'view' && page_configurations?.display_advertisements)
      .filter(({ module }) => !configured.some(({ page }) => page.page_id === module.page_id))
      .map(({ module: { page_id, page_name, page_display_name } }) => ({
        enterprise,
        page: { page_id, page_name, page_display_name },
        positions: [],
        is_enabled: true,
      }));
    return [...configured, ...further]
      .map((row) => ({
        ...row,
        positions: allPositions(row.positions),
        stored: row.positions,
        page_display_name:
          pages.find(({ module }) => module.page_id === row.page.page_id)?.module.page_display_name ?? '',
      }))
      .sort((a, b) => a.page_display_name.localeCompare(b.page_display_name));
  }
}
