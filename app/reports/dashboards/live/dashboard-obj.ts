/*
 * Keeps one application-wide list of star cards, which LiveBoard clears and fills, and derives
 * their cheer total, 0 when empty.
 */
import { computed, Injectable, signal } from '@angular/core';
import type { StarCard } from '../../../../domain/health/boards/star-card.ts';

/** The star cards that all boards share. */
@Injectable({ providedIn: 'root' })
export class DashboardObj {
  readonly cards = signal<readonly StarCard[]>([]);
  readonly totalCheerCount = computed(() => this.cards().reduce((sum, card) => sum + card.totalCheerCount, 0));
}
