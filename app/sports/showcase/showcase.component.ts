import { NgTemplateOutlet } from '@angular/common';
import {
  afterRenderEffect,
  Component,
  computed,
  contentChildren,
  ElementRef,
  inject,
  input,
  linkedSignal,
  output,
  viewChild,
} from '@angular/core';
import { MatTabGroup, MatTabsModule } from '@angular/material/tabs';
import { TranslatePipe } from '@ngx-translate/core';
import type { PageKind } from '../../../domain/constants/pages.ts';
import type { Related } from '../../../domain/media/asset-tags.ts';
import { EnterpriseLook } from '../../core/configuration/enterprise-look.ts';
import { RightsService } from '../../core/rights/rights-service.ts';
import { Screen } from '../../core/screen.ts';
import { MediaUrls } from '../../core/sync/media-urls.ts';
import { ImageZoom } from '../../framework/files/image-zoom.ts';
import type { PageTitleItem } from '../../framework/header/page-header-items.ts';
import { PageheaderComponent } from '../../framework/header/page-header.component.ts';
import { AvatarComponent } from '../../framework/table/avatar.component.ts';
import type { Tone } from '../../framework/table/record-state.ts';
import { RecordUnreadComponent } from '../../framework/views/record-unread.component.ts';
import { MediaGridComponent } from '../../media/index.ts';
import { ShowcaseTabDirective } from './showcase-tab.directive.ts';

/** Whom or what a showcase is about. Pictures are a folder and a name below the asset base. */
export interface Subject {
  readonly id: number;
  readonly name: string;
  /** The round picture; without one, the initials. */
  readonly picture?: string | null;
  /** The wide picture; without one, the enterprise's background. */
  readonly cover?: string | null;
  /** The cover is its own picture and stands alone. */
  readonly hasNoPortrait?: boolean;
  /** Short texts below the name; empty ones are left out. */
  readonly lines?: readonly (string | undefined)[];
  readonly badge?: { readonly label: string; readonly tone?: Tone };
}

const mediaTabsOf = (audiosLabel: string) =>
  [
    { type: 'IMAGE', label: 'DIGITAL_ASSETS.IMAGES' },
    { type: 'VIDEO', label: 'DIGITAL_ASSETS.VIDEOS' },
    { type: 'AUDIO', label: audiosLabel },
  ] as const;

/** The tab last opened per subject, so that going back returns to it. */
const lastTabs = new Map<string, string>();

/** The frame of the pages of a sport, a team, an athlete, a coach and a match. */
@Component({
  selector: 'app-showcase',
  imports: [
    AvatarComponent,
    MatTabsModule,
    MediaGridComponent,
    NgTemplateOutlet,
    PageheaderComponent,
    RecordUnreadComponent,
    TranslatePipe,
  ],
  templateUrl: './showcase.component.html',
  styleUrls: ['../../framework/views/record-page.scss', './showcase.component.scss'],
})
export class ShowcaseComponent {
  readonly pageName = input.required<PageKind>();
  readonly pageTitle = input.required<readonly PageTitleItem[]>();
  /** A skeleton shows until it is there. */
  readonly subject = input.required<Subject | undefined>();
  /** The error of the resource that reads the subject. */
  readonly failure = input<Error>();
  /** The record whose media fill the last three tabs. */
  readonly related = input<Related>();
  readonly audiosLabel = input('DIGITAL_ASSETS.AUDIOS');
  /** Tabs of a component that several pages share; they follow the page's own. */
  readonly moreTabs = input<readonly ShowcaseTabDirective[]>([]);
  readonly isEditAction = input(false);
  readonly editClicked = output<void>();
  readonly retried = output<void>();

  readonly #urls = inject(MediaUrls);
  readonly #zoom = inject(ImageZoom);
  readonly #background = inject(EnterpriseLook).getBackGroundImage();
  readonly #maySeeMedia = inject(RightsService).page('DIGITAL_ASEETS');
  protected readonly isPhone = inject(Screen).phoneWindow;
  private readonly group = viewChild<MatTabGroup, ElementRef<HTMLElement>>(MatTabGroup, { read: ElementRef });
  private readonly own = contentChildren(ShowcaseTabDirective);
  protected readonly tabs = computed(() => [...this.own(), ...this.moreTabs()]);
  protected readonly mediaTabs = computed(() =>
    this.related() && this.#maySeeMedia ? mediaTabsOf(this.audiosLabel()) : [],
  );
  protected readonly labels = computed(() => [
    ...this.tabs().map((tab) => tab.label()),
    ...this.mediaTabs().map(({ label }) => label),
  ]);

  protected readonly cover = computed(() => {
    const cover = this.subject()?.cover;
    return cover ? this.#urls.imageManipulation(cover) : this.#background;
  });
  protected readonly lines = computed(() => this.subject()?.lines?.filter(Boolean) ?? []);

  readonly #key = computed(() => `${this.pageName()}/${this.subject()?.id}`);
  readonly #openLabel = linkedSignal(() => lastTabs.get(this.#key()));
  protected readonly openIndex = computed(() => Math.max(0, this.labels().indexOf(this.#openLabel() ?? '')));

  constructor() {
    // Swiped tabs don't follow the open one by themselves.
    afterRenderEffect(() => {
      const bar = this.group()?.nativeElement.querySelector('.mat-mdc-tab-label-container');
      const tab = bar?.querySelectorAll<HTMLElement>('[role=tab]')[this.openIndex()];
      if (bar && tab && this.isPhone()) bar.scrollLeft = tab.offsetLeft - (bar.clientWidth - tab.offsetWidth) / 2;
    });
  }

  protected open(index: number): void {
    const label = this.labels()[index];
    if (!label) return;
    lastTabs.set(this.#key(), label);
    this.#openLabel.set(label);
    this.tabs()[index]?.chosen.emit();
  }

  protected enlarge({ picture, name }: Subject): void {
    void this.#zoom.open({ url: this.#urls.imageManipulation(picture!), title: name });
  }
}
