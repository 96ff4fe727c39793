import { LowerCasePipe } from '@angular/common';
import { afterRenderEffect, Component, computed, type ElementRef, inject, signal, viewChild } from '@angular/core';
import { MatButtonModule } from '@angular/material/button';
import { ActivatedRoute } from '@angular/router';
import { TranslatePipe } from '@ngx-translate/core';
import type { ScreenImage } from '../../../domain/engagement/treasure-hunts/play-file.ts';
import type { ValidationKind } from '../../../domain/engagement/treasure-hunts/treasure-hunt-clue.ts';
import { formatTime, type Player } from '../../../domain/engagement/treasure-hunts/treasure-hunt-run.ts';
import { Dialogs } from '../../core/dialogs/dialogs.ts';
import { PageNavigation } from '../../core/navigation/page-navigation.ts';
import { ImageTransformPipe } from '../../core/sync/image-transform.pipe.ts';
import { MediaUrls } from '../../core/sync/media-urls.ts';
import { PageCacheSettings } from '../../core/sync/page-cache-settings.ts';
import { FormDialogs } from '../../framework/forms/form-dialogs.ts';
import { PlayState } from './play-state.ts';

@Component({
  selector: 'app-treasure-hunt-play',
  imports: [ImageTransformPipe, LowerCasePipe, MatButtonModule, TranslatePipe],
  providers: [PlayState],
  templateUrl: './treasure-hunt-play.component.html',
  styleUrl: './treasure-hunt-play.component.scss',
})
export class TreasureHuntPlayComponent {
  protected readonly state = inject(PlayState);
  readonly #dialogs = inject(Dialogs);
  readonly #forms = inject(FormDialogs);
  readonly #media = inject(MediaUrls);
  readonly #navigation = inject(PageNavigation);
  private readonly heading = viewChild<ElementRef<HTMLElement>>('heading');

  protected readonly formatTime = formatTime;
  protected readonly isPublished = signal(false);
  protected readonly welcome_image = computed(() =>
    this.#picture(this.state.hunt()?.welcome_screen, 'TreasureHuntGame'),
  );
  protected readonly success_image = computed(() => this.#picture(this.state.hunt()?.success_screen, 'Success'));
  protected readonly failure_image = computed(() => this.#picture(this.state.hunt()?.failure_screen, 'Failed'));
  protected readonly steps = computed(() => Array.from({ length: this.state.totalClues() }, (_, i) => i));

  /** The text key of why the hunt can't be played. */
  protected readonly obstacle = computed(() => {
    const status = this.state.status();
    if (!status) return 'TREASURE_HUNTS.MISSING';
    if (status !== 'IN_PROGRESS') return `TREASURE_HUNTS.IS_${status}`;
    return this.state.totalClues() ? '' : 'TREASURE_HUNTS.HAS_NO_CLUES';
  });
  /** Empty when there is nothing to go on to. */
  protected readonly startLabel = computed(() => {
    const { status, run, isGuestUser } = this.state;
    if (run()?.end_datetime || (status() === 'CLOSED' && !isGuestUser)) return 'COMMON_PAGE_TITLES.LEADERBOARD';
    if (this.obstacle()) return '';
    return run() ? 'TREASURE_HUNTS.CONTINUE' : 'COMMON_BUTTONS.START';
  });

  protected readonly leaders = computed(() =>
    this.state.listViewData().map(({ _id, user_profile_id, duration }) => {
      const player = (typeof user_profile_id === 'object' ? user_profile_id : {}) as Partial<Player>;
      const name = [player.l_name, player.f_name].filter(Boolean).join(', ');
      return {
        _id,
        name: player.nick_name ? `${name} (${player.nick_name})` : name,
        picture: this.#picture(
          { image_path: player.user_image_path, image_name: player.user_image_name },
          'TreasureHuntGame',
        ),
        time: formatTime(duration!),
        isMe: player._id === this.state.me,
      };
    }),
  );

  constructor() {
    void this.state.initializeComponent(Number(inject(ActivatedRoute).snapshot.queryParams['treasure_hunt_id']));
    void inject(PageCacheSettings)
      .getSyncSettings('TREASURE_HUNTS')
      .then(({ publishEnabled }) => this.isPublished.set(publishEnabled));
    // Each screen replaces the button that had the focus.
    afterRenderEffect(() => this.heading()?.nativeElement.focus());
  }

  protected async validate(kind: ValidationKind): Promise<void> {
    if (kind === 'is_text_enabled') return this.#askForKey();
    if (kind !== 'is_gps_enabled') return this.state.conclude(this.state.currentClue()!);
    if (!(await this.state.checkPosition())) await this.#dialogs.alert('REFUSALS.NO_GEOLOCATION');
  }

  protected cancel(): void {
    void this.#navigation.returnOr('/treasurehunts/treasurehunts/list');
  }

  async #askForKey(): Promise<void> {
    const clue = this.state.currentClue()!;
    let isRight = false;
    const answer = await this.#forms.ask<{ key: string }>({
      title: 'COMMON_PAGE_TITLES.TREASURE_HUNT_CLUE',
      layout: [{ name: 'key', label: 'NEW_VARIABLES.KEY', control: 'text', required: true, max: 80 }],
      submit: {
        send: async ({ values }) => (isRight = await this.state.isKey(values.key!)),
        codes: { NOT_POSSIBLE: 'TREASURE_HUNTS.NOT_RUNNING' },
        log: ['TreasureHuntPlayComponent', 'popupSubmit'],
      },
    });
    if (answer) this.state.conclude(clue, isRight ? { key: answer.key! } : undefined);
  }

  #picture({ image_path, image_name }: ScreenImage = {}, packaged: string): string {
    return image_path && image_name
      ? this.#media.imageManipulation(image_path, image_name)
      : `assets/images/${packaged}.png`;
  }
}
