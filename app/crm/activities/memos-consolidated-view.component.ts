/*
 * Shows the memos of one record as cards on a single page, with links to create one and to reach
 * the list. The route supplies the kind and the page kind of the record; from the kind and the
 * route comes a context, which gives paths, rights, the parent's name and the query for the
 * parent. The resource loads the memos from that context, and the template shows a failure, a
 * placeholder, the cards or an empty note. A changed context loads them again.
 */
import { Component, computed, inject, input, resource } from '@angular/core';
import { MatButtonModule } from '@angular/material/button';
import { ActivatedRoute, RouterLink } from '@angular/router';
import { TranslatePipe } from '@ngx-translate/core';
import type { PageKind } from '../../../domain/constants/pages.ts';
import { activity, type ActivityMemo } from '../../../domain/crm/activities/activity.ts';
import { PageNavigation } from '../../core/navigation/page-navigation.ts';
import { Collections } from '../../core/rest/collections.ts';
import { PageheaderComponent } from '../../framework/header/page-header.component.ts';
import type { Kind } from '../../framework/kinds/kind.ts';
import { PageContexts } from '../../framework/kinds/page-context.ts';
import { FieldTexts } from '../../framework/views/field-texts.ts';
import { RecordUnreadComponent } from '../../framework/views/record-unread.component.ts';

/** All memos of one record, one below the other. */
@Component({
  selector: 'app-memos-consolidated-view',
  imports: [MatButtonModule, PageheaderComponent, RecordUnreadComponent, RouterLink, TranslatePipe],
  template: `
    @let here = context();
    <app-pageheader [pageName]="subjectPage" [pageTitle]="titles()" showDependencySubMenu />
    <div class="actions">
      @if (here.can('CREATE')) {
        <a matButton="filled" [routerLink]="here.pathTo('create')">{{ 'COMMON_BUTTONS.BUTTON_CREATE' | translate }}</a>
      }
      <a matButton="outlined" [routerLink]="here.pathTo('list')">{{ 'COMMON_PAGE_TITLES.LIST' | translate }}</a>
    </div>
    @if (memos.error()) {
      <app-record-unread [failure]="memos.error()" [list]="here.pathTo('list')" (retried)="memos.reload()" />
    } @else if (!memos.hasValue()) {
      <div class="card skeleton" aria-busy="true"></div>
    } @else {
      @for (memo of memos.value().rows; track memo._id) {
        <dl class="card">
          @for (line of linesOf(memo); track line[0]) {
            <div>
              <dt>{{ line[0] | translate }}</dt>
              <dd>{{ line[1] }};</dd>
            </div>
          }
        </dl>
      } @empty {
        <p class="card">{{ 'MEMO.NONE_YET' | translate }}</p>
      }
    }
    <button matButton type="button" (click)="close()">{{ 'COMMON_BUTTONS.BUTTON_CLOSE' | translate }}</button>
  `,
  styleUrl: '../../framework/views/record-page.scss',
  styles: `
    :host {
      display: grid;
      gap: 12px;
      max-width: 960px;
    }
    app-pageheader,
    dl,
    dd,
    p {
      margin: 0;
    }
    .actions {
      display: flex;
      gap: 8px;
    }
    dl {
      display: grid;
      grid-template-columns: repeat(auto-fit, minmax(min(100%, 8.75rem), 1fr));
      gap: 12px 16px;
    }
    dl > :last-child {
      grid-column: 1 / -1;
    }
    dt {
      color: var(--muted-text-color);
      font-size: 0.8125rem;
    }
    dd {
      white-space: pre-line;
      overflow-wrap: anywhere;
    }
    button {
      justify-self: end;
    }
  `,
})
export class MemosConsolidatedViewComponent {
  /**
   * routes.ts resolves the kind under this same name. A required input throws when read before it
   * is set, so it is read inside computed values and not during construction.
   */
  readonly kind = input.required<Kind<ActivityMemo>>();
  readonly #route = inject(ActivatedRoute);
  readonly #contexts = inject(PageContexts);
  readonly #navigation = inject(PageNavigation);
  readonly #texts = inject(FieldTexts);
  readonly #client = inject(Collections).of(activity);

  /**
   * Read once, when the component is created, from the data that consolidatedView puts on the
   * route, such as EVENTS. The field initializer needs #route, which therefore has to be declared
   * above it.
   */
  protected readonly subjectPage = this.#route.snapshot.data['object_type'] as PageKind;
  /**
   * The title, the paths in the template, the query and the way back all draw on this one value,
   * so they agree about the record.
   */
  protected readonly context = computed(() => this.#contexts.of(this.kind(), this.#route));
  /**
   * Entries with `key` are texts to translate, those with `value` are shown as they are. Together
   * they read like: memo - consolidated view - name of the record.
   */
  protected readonly titles = computed(() => [
    { key: 'MEMOS.MEMO' },
    { value: '-' },
    { key: 'MEMO.CONSOLIDATED_VIEW' },
    { value: '-' },
    { value: this.context().parentName },
  ]);
  /**
   * In the template error() is tested before hasValue(), because a failed resource has no value
   * either and would otherwise stay a placeholder. Its reload() serves the retry.
   */
  protected readonly memos = resource({
    params: this.context,
    // parentQuery narrows the list to the one record and page_name to its kind, which keeps out
    // memos of another kind of record should the ids coincide. The enterprise comes from the
    // context too.
    loader: ({ params: { enterprise, parentQuery } }) =>
      this.#client.list(
        [
          ['enterprise.enterprise_id', enterprise.enterprise_id],
          ['object.object_type.page_name', this.subjectPage],
          ...parentQuery,
        ],
        true,
      ),
  });

  /**
   * The labels must differ from each other, since the template tracks the lines by them. The
   * description has to stay last: the styles give the last line of a card the full width, and it
   * is the longest text. A memo without createdBy gets an empty line instead of failing.
   */
  protected linesOf(memo: ActivityMemo): [label: string, value: string][] {
    return [
      ['MEMO.DATE', this.#texts.ofValue(memo.CREATION_DATE, 'datetime').text],
      ['MEMO.CREATED_BY', memo.createdBy?.FULL_NAME ?? ''],
      ['MEMO.MEMO_TYPE', this.#texts.ofValue(memo.type, 'lookup').text],
      ['MEMO.CALL_TYPE', this.#texts.ofValue(memo.call_type, 'lookup').text],
      ['MEMO.DESCRIPTION', memo.description],
    ];
  }

  protected close(): void {
    // The list's path is handed over as the alternative to returning. The click does not wait for
    // the navigation, hence void.
    void this.#navigation.returnOr(this.context().pathTo('list'));
  }
}
