import { Component, computed, inject, input, model } from '@angular/core';
import { takeUntilDestroyed } from '@angular/core/rxjs-interop';
import { ActivatedRoute, Router } from '@angular/router';
import { pageActionTypeEnum } from '../../../domain/constants/vocabulary.ts';
import type { AssetType } from '../../../domain/media/digital-asset.ts';
import { RecordLookups } from '../../core/records/record-lookups.ts';
import { RightsService } from '../../core/rights/rights-service.ts';
import { Screen } from '../../core/screen.ts';
import { PageActionsComponent } from '../../framework/header/page-actions.component.ts';
import type { HeaderItemClickEvent, PageActionItem, PageTitleItem } from '../../framework/header/page-header-items.ts';
import { PageheaderComponent } from '../../framework/header/page-header.component.ts';
import { menuQueryOf } from '../../framework/kinds/page-context.ts';
import { assetPaths } from './asset-paths.ts';

/** The title, the search and the create action of the pages that show cards. */
@Component({
  selector: 'app-library-header',
  imports: [PageActionsComponent, PageheaderComponent],
  template: `
    <app-pageheader
      pageName="DIGITAL_ASEETS"
      [pageTitle]="titles()"
      [selectedMenuId]="menuQuery['selectedMenuId']"
      [selectedSubMenuId]="menuQuery['selectedSubMenuId']"
      [pageActionsList]="pageActionsList()"
      [showPageHeaderItems]="true"
      (headerItemClick)="onHeaderItemClick($event)"
    />
    <app-page-actions [isFabDisplay]="true" [actionsList]="pageActionsList()" (selectedAction)="create()" />
  `,
})
export class LibraryHeaderComponent {
  readonly titles = input.required<readonly PageTitleItem[]>();
  /** The type that a new asset starts with. */
  readonly type = input<AssetType>();
  readonly search = model('');

  readonly #router = inject(Router);
  readonly #mayCreate = inject(RightsService).can('DIGITAL_ASEETS', 'CREATE');
  readonly #enterpriseId = inject(RecordLookups).getSelcetedEnterpriseObj().enterprise_id;

  protected readonly menuQuery = menuQueryOf(inject(ActivatedRoute).snapshot.queryParams);
  protected readonly pageActionsList = computed((): PageActionItem[] => {
    const create = {
      actionName: 'CREATE',
      displayName: 'COMMON_BUTTONS.BUTTON_CREATE',
      actionType: pageActionTypeEnum.URL,
      redirectURL: assetPaths.create(this.#enterpriseId),
      queryParams: { assettype: this.type() },
      iconClass: 'fas fa-plus',
    };
    return this.#mayCreate ? [create] : [];
  });

  constructor() {
    const screen = inject(Screen);
    screen.mobileGlobalSearch.pipe(takeUntilDestroyed()).subscribe((text) => {
      if (screen.searchedPage() === this.#router.url) this.search.set(text);
    });
  }

  protected onHeaderItemClick({ type, event }: HeaderItemClickEvent): void {
    if (type === 'search' || type === 'search_close') this.search.set(String(event ?? ''));
    if (type === 'page_actions') this.create();
  }

  protected create(): void {
    void this.#router.navigateByUrl(assetPaths.create(this.#enterpriseId, this.type()));
  }
}
