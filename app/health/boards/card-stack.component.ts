import {
  afterNextRender,
  Component,
  computed,
  ElementRef,
  inject,
  Injector,
  input,
  linkedSignal,
  output,
  signal,
} from '@angular/core';
import { TranslatePipe } from '@ngx-translate/core';
import { draggedTransform, sentTransform, stackedTransform, thrown } from '../../../domain/health/boards/card-throw.ts';
import type { StarCard } from '../../../domain/health/boards/star-card.ts';
import { figureCell } from '../../framework/charts/figure-cell.ts';
import { AvatarComponent } from '../../framework/table/avatar.component.ts';
import { PanGesture, type PanEvent } from './pan-gesture.ts';

export type CardChoice = readonly [isLiked: boolean, card: StarCard];

/** Cards below these are not seen. */
const SHOWN = 4;
/** Of the stack's own width: far enough to leave any screen that it fills. */
const MOVE_OUT = 1.5;

/** Cards to cheer with a tap, and to throw away to either side. One that has left comes back as the last. */
@Component({
  selector: 'app-card-stack',
  imports: [AvatarComponent, PanGesture, TranslatePipe],
  templateUrl: './card-stack.component.html',
  styleUrl: './card-stack.component.scss',
})
export class CardStackComponent {
  readonly cards = input.required<readonly StarCard[]>();
  readonly apiEndPoint = input.required<string>();
  /** A tap on the top card. */
  readonly cheered = output<StarCard>();
  readonly choiceMade = output<CardChoice>();

  readonly #host = inject<ElementRef<HTMLElement>>(ElementRef).nativeElement;
  readonly #injector = inject(Injector);

  readonly #ids = computed(() =>
    this.cards()
      .map(({ _id }) => _id)
      .join(),
  );
  readonly #departed = linkedSignal({ source: this.#ids, computation: () => 0 });
  protected readonly stack = computed(() => {
    const [cards, first] = [this.cards(), this.#departed()];
    return [...cards.slice(first), ...cards.slice(0, first)].slice(0, SHOWN);
  });
  /** Of the top card, while it is not in its place. */
  readonly #transform = signal('');
  protected readonly moving = signal(false);
  protected readonly isDisplayInfoText = signal(true);
  /** The cheers that still float up from the card, by their order. */
  protected readonly bursts = signal<readonly number[]>([]);
  protected readonly stackedTransform = stackedTransform;
  protected readonly text = figureCell;
  protected shiftRequired = false;
  protected readonly transitionInProgress = signal(false);
  #given = 0;

  protected transformOf(index: number): string {
    return (!index && this.#transform()) || stackedTransform(index);
  }

  protected picture({ image_path, image_name }: StarCard): string | undefined {
    return image_name && `${this.apiEndPoint()}${image_path}/${image_name}`;
  }

  protected cheer(card: StarCard): void {
    if (this.transitionInProgress()) return;
    this.bursts.update((known) => [...known, this.#given++]);
    this.cheered.emit(card);
  }

  protected landed(burst: number): void {
    this.bursts.update((known) => known.filter((one) => one !== burst));
  }

  protected userClickedButton(event: Event, isLiked: boolean): void {
    event.preventDefault();
    const [top] = this.stack();
    if (!top || this.transitionInProgress()) return;
    this.shiftRequired = true;
    this.#move(sentTransform(isLiked, this.#moveOutWidth()));
    this.choiceMade.emit([isLiked, top]);
  }

  protected handlePan(event: PanEvent): void {
    this.isDisplayInfoText.set(false);
    const { deltaX, center } = event;
    if (!deltaX || (!center.x && !center.y) || !this.stack().length || this.transitionInProgress()) return;
    this.moving.set(true);
    this.#transform.set(draggedTransform(event));
    this.shiftRequired = true;
  }

  protected handlePanEnd(event: PanEvent): void {
    if (!this.moving()) return;
    const [[top], result] = [this.stack(), thrown(event, this.#moveOutWidth(), this.cards().length)];
    this.moving.set(false);
    this.shiftRequired = !!result;
    this.#move(result?.transform ?? '');
    if (result && top) this.choiceMade.emit([result.isLiked, top]);
  }

  #moveOutWidth(): number {
    return this.#host.clientWidth * MOVE_OUT;
  }

  #move(transform: string): void {
    this.transitionInProgress.set(true);
    this.#transform.set(transform);
    afterNextRender({ read: () => void this.#shiftWhenStill() }, { injector: this.#injector });
  }

  /** Waiting for the animation itself also ends when there is none. */
  async #shiftWhenStill(): Promise<void> {
    const card = this.#host.querySelector('.top');
    await Promise.allSettled((card?.getAnimations() ?? []).map(({ finished }) => finished));
    if (this.shiftRequired) this.#departed.update((first) => (first + 1) % this.cards().length);
    this.shiftRequired = false;
    this.#transform.set('');
    this.transitionInProgress.set(false);
  }
}
